/*
 * Keeps one global pair of pointers, which CPublished sets when built and clears when destroyed;
 * have just one alive at a time, since pairs don't nest.
 */
#include "grelmo/project/access.h"

#include "grelmo/project/mapper.h"

namespace {

CProject *currentProject = nullptr;
CMapper *currentMapper = nullptr;

}  // namespace

CProject *GetProject() {
    return currentProject;
}

CMapper &GetMapper() {
    static CMapper silent;
    return currentMapper ? *currentMapper : silent;
}

CPublished::CPublished(CProject &project, CMapper &mapper) {
    currentProject = &project;
    currentMapper = &mapper;
}

CPublished::~CPublished() {
    currentProject = nullptr;
    currentMapper = nullptr;
}

#pragma once

// The classes of the mapper's core, for headers that only point to them.

class CEffect;
class CMatrix;
class CMatrixLayout;
class CMatrixScene;
class CMatrixSelection;
class CProfile;
class CProject;
class CProjectXml;
class CSceneRenderer;
class CShapes;
class CTransition;
class CTriggerButtonData;
class CTriggerSet;
class CUniverseStore;
struct CellChange;
struct LayoutChange;
struct LevelMove;
struct ProjectContent;

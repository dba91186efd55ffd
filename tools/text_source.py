"""Reads the texts of all programs as people edit them: one file for each language in resources/common."""

import pathlib
import re

ROOT = pathlib.Path(__file__).resolve().parent.parent / "resources" / "common"

# The order is that of the columns in the tables that the programs read.
LANGUAGES = ["en", "fr", "de", "nl", "es", "it", "pt-BR", "cs", "pl", "ru", "el", "zh-CN", "zh-TW", "ko", "ja"]


class BadSource(Exception):
    pass


def texts(language):
    """texts/fr.txt: a line for each text, its number in front. The English file has its name behind the number."""
    path = ROOT / "texts" / f"{language}.txt"
    found = {}
    for place, line in enumerate(lines(path), 1):
        match = re.fullmatch(r"(\d+) \w+: (.*)" if language == "en" else r"(\d+) (.*)", line)
        if not match:
            raise BadSource(f"{path}:{place}: a number, in English a name and a colon, and the text were expected")
        add(found, int(match[1]), match[2], f"{path}:{place}")
    return found


def help_texts(language):
    """help/fr.txt: the number in brackets, in English with a name, below it the text with its lines; "*" is a tab."""
    path = ROOT / "help" / f"{language}.txt"
    found = {}
    number, start, block = None, 0, []
    for place, line in enumerate(lines(path) + ["[0]"], 1):
        match = re.fullmatch(r"\[(\d+)(?: \w+)?\]", line)
        if not match:
            block.append(line)
            continue
        if number is not None:
            add(found, number, "\n".join(block).strip("\n"), f"{path}:{start}")
        elif any(block):
            raise BadSource(f"{path}:1: a text without a number")
        number, start, block = int(match[1]), place, []
    return found


def lines(path):
    return path.read_text(encoding="utf-8").split("\n")[:-1]


def add(found, number, text, place):
    if number in found:
        raise BadSource(f"{place}: text {number} stands here for the second time")
    found[number] = text

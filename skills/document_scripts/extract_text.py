"""Prints the text of a Word, Excel, PowerPoint or PDF file as one line of JSON: {ok, text, error}.

    extract_text.py docx|xlsx|pptx|pdf FILE [OFFSET]

While more text follows, the answer has `nextOffset`. Without their packages the Office formats are read from the archive.
"""
import importlib
import json
import os
import re
import sys
import zipfile
from xml.etree import ElementTree

# A Python of the user's own does not see the distribution's packages.
sys.path = [folder for folder in sys.path if folder] + ["/usr/lib/python3/dist-packages"]

# Of Chinese text this stays below the size at which the agent's shell cuts an output.
PAGE_CHARS = 12000
WORD = "{http://schemas.openxmlformats.org/wordprocessingml/2006/main}"
SHEET = "{http://schemas.openxmlformats.org/spreadsheetml/2006/main}"
DRAWING = "{http://schemas.openxmlformats.org/drawingml/2006/main}"
RELATION_ID = "{http://schemas.openxmlformats.org/officeDocument/2006/relationships}id"


def report(skill, path, limit, offset=0, max_rows=None):
    try:
        answer = extract(skill, path, limit, offset, max_rows)
    except Exception as error:
        answer = failure("%s: %s" % (type(error).__name__, error))
    sys.stdout.buffer.write((json.dumps(answer, ensure_ascii=False) + "\n").encode("utf-8", "replace"))


def extract(skill, path, limit, offset, max_rows):
    if not os.path.isfile(path):
        return failure("file not found")
    readers = {"pdf": read_pdf, "docx": read_word, "pptx": read_slides, "xlsx": lambda file: read_sheets(file, max_rows)}
    if skill not in readers:
        return failure("unsupported skill")
    end, chunks, length = offset + limit, [], 0
    for chunk in readers[skill](path):
        chunks.append(chunk.replace("\r", ""))
        length += len(chunks[-1]) + 2
        if length - 2 > end:
            break
    text = "\n\n".join(chunks)
    answer = {"ok": True, "text": text[offset:end].strip(), "error": ""}
    return dict(answer, nextOffset=end) if len(text) > end else answer


def failure(error):
    return {"ok": False, "text": "", "error": error[:500]}


CHINESE_ENCODINGS = (
    ("UniGB-UCS2 UniGB-UTF16 UniCNS-UCS2 UniCNS-UTF16", "utf-16-be"),
    ("GBK-EUC GBKp-EUC", "gbk"),
    ("GBK2K", "gb18030"),
    ("ETen-B5 B5pc", "cp950"),
)


def read_pdf(path):
    import pypdf

    # Debian's version does not know the usual encodings of Chinese fonts that are not embedded.
    known = getattr(getattr(pypdf, "_cmap", None), "_predefined_cmap", {})
    for names, encoding in CHINESE_ENCODINGS:
        for name in names.split():
            known.update({"/%s-H" % name: encoding, "/%s-V" % name: encoding})
    empty, has_text = "", False
    for number, page in enumerate(pypdf.PdfReader(path).pages, 1):
        text = (page.extract_text() or "").strip()
        if not text:
            empty += "Page %d\n（没有文字，可能是扫描的）\n" % number
            continue
        yield empty + "Page %d\n%s" % (number, text)
        empty, has_text = "", True
    if has_text and empty:
        yield empty


def read_word(path):
    docx = optional("docx")
    if docx:
        # Not `paragraph.text`, which leaves out the words of links, nor `row.cells`, which takes a minute for 1000 rows.
        body = docx.Document(path).element.body
        paragraphs, tables = body.findall(WORD + "p"), body.findall(WORD + "tbl")
    else:
        body = part(zipfile.ZipFile(path), "word/document.xml")
        paragraphs, tables = body.iter(WORD + "p"), body.iter(WORD + "tbl")
    yield from filter(None, map(word_text, paragraphs))
    for number, table in enumerate(tables, 1):
        lines = table_text(map(word_text, row.findall(WORD + "tc")) for row in table.iter(WORD + "tr"))
        if lines:
            yield "Table %d:\n%s" % (number, lines)


def word_text(element):
    """Runs keep their blanks: a word in bold is a run of its own."""
    separators = {WORD + "p": " ", WORD + "tab": "\t", WORD + "br": "\n"}
    pieces = (node.text or "" if node.tag == WORD + "t" else separators.get(node.tag, "") for node in element.iter())
    return "".join(pieces).strip()


def read_sheets(path, max_rows):
    openpyxl = optional("openpyxl")
    if openpyxl:
        # As a stream, since it judges a path by its extension.
        book = openpyxl.load_workbook(open(path, "rb"), read_only=True, data_only=True)
        sheets = ((sheet.title, sheet.iter_rows(values_only=True)) for sheet in book.worksheets)
    else:
        sheets = archive_sheets(zipfile.ZipFile(path))
    for title, rows in sheets:
        lines = table_text(rows if max_rows is None else (row for row, _ in zip(rows, range(max_rows))))
        if lines:
            yield "Sheet: %s\n%s" % (title, lines)


def archive_sheets(archive):
    shared = [all_text(item) for item in part(archive, "xl/sharedStrings.xml").iter(SHEET + "si")]
    targets = {}
    for relation in part(archive, "xl/_rels/workbook.xml.rels"):
        target = relation.get("Target", "").lstrip("/")
        targets[relation.get("Id")] = target if target.startswith("xl/") else "xl/" + target
    listed = enumerate(part(archive, "xl/workbook.xml").iter(SHEET + "sheet"), 1)
    sheets = [(one.get("name") or "Sheet %d" % n, targets.get(one.get(RELATION_ID))) for n, one in listed]
    sheets = [sheet for sheet in sheets if sheet[1]]
    if not sheets:
        names = sorted(name for name in archive.namelist() if re.fullmatch(r"xl/worksheets/sheet\d+\.xml", name))
        sheets = [("Sheet %d" % number, name) for number, name in enumerate(names, 1)]
    for title, name in sheets:
        yield title, (row_values(row, shared) for row in part(archive, name).iter(SHEET + "row"))


def row_values(row, shared):
    values = []
    for cell in row.findall(SHEET + "c"):
        # Empty cells are not stored, and the next value must stay in its column.
        column = 0
        for letter in re.match(r"[A-Z]{0,3}", cell.get("r", "")).group():
            column = column * 26 + ord(letter) - 64
        values += [""] * (column - 1 - len(values))
        value = all_text(cell) if cell.get("t") == "inlineStr" else cell.findtext(SHEET + "v") or ""
        is_shared = cell.get("t") == "s" and value.isdigit() and int(value) < len(shared)
        values.append(shared[int(value)] if is_shared else value)
    return values


def all_text(element):
    return "".join(node.text or "" for node in element.iter(SHEET + "t"))


def read_slides(path):
    pptx = optional("pptx")
    if pptx:
        slides = ("\n\n".join(filter(None, map(shape_text, slide.shapes))) for slide in pptx.Presentation(path).slides)
    else:
        slides = archive_slides(zipfile.ZipFile(path))
    for number, text in enumerate(slides, 1):
        if text:
            yield "Slide %d\n%s" % (number, text)


def shape_text(shape):
    if getattr(shape, "has_table", False):
        return table_text([cell.text for cell in row.cells] for row in shape.table.rows)
    return getattr(shape, "text", "").strip()


def archive_slides(archive):
    matches = filter(None, (re.fullmatch(r"ppt/slides/slide(\d+)\.xml", name) for name in archive.namelist()))
    for match in sorted(matches, key=lambda one: int(one.group(1))):
        paragraphs = part(archive, match.group()).iter(DRAWING + "p")
        lines = ("".join(run.text or "" for run in paragraph.iter(DRAWING + "t")).strip() for paragraph in paragraphs)
        yield "\n".join(filter(None, lines))


def table_text(rows):
    cleaned = (["" if cell is None else str(cell).replace("\n", " ").strip() for cell in row] for row in rows)
    return "\n".join("\t".join(row).rstrip("\t") for row in cleaned if any(row))


def part(archive, name):
    return ElementTree.fromstring(archive.read(name) if name in archive.namelist() else "<missing/>")


def optional(module):
    try:
        return importlib.import_module(module)
    except ImportError:
        return None


if __name__ == "__main__":
    if len(sys.argv) < 3:
        sys.exit(__doc__)
    report(sys.argv[1], sys.argv[2], PAGE_CHARS, int(sys.argv[3]) if len(sys.argv) > 3 else 0)

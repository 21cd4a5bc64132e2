"""Writes the Markdown on standard input as a Word, Excel, PowerPoint or PDF file, and prints the file's address.

    write_document.py FILE.docx|.xlsx|.pptx|.pdf < text.md

Understands headings, paragraphs, lists, check boxes ("- [ ] "), tables and **bold**. Needs no package, and never replaces a file.
"""
import io
import pathlib
import re
import sys
import zipfile
from xml.sax.saxutils import escape, quoteattr

sys.dont_write_bytecode = True  # the program's folder may not be ours to write in
from formulas import CellError, NoResult, Workbook  # noqa: E402

SCHEMAS = "http://schemas.openxmlformats.org/"
RELATIONS = SCHEMAS + "officeDocument/2006/relationships"
OFFICE_TYPE = "application/vnd.openxmlformats-officedocument."


def parse(markdown):
    """Blocks as (kind, value): "h1" to "h3", "item" and "text" with a text, "table" with rows."""
    blocks, in_table = [], False
    for line in re.sub(r"[\x00-\x08\x0b-\x1f\ufeff]", "", markdown).split("\n"):
        line = line.strip()
        heading = re.match(r"(#{1,6})\s+(.*)", line)
        box = re.match(r"(?:[-*+]\s+)?\[([ xX])\]\s+(.*)", line)
        if line.startswith("|"):
            if not in_table:
                blocks.append(("table", []))
            if not (len(blocks[-1][1]) == 1 and re.fullmatch(r"(\|\s*:?-+:?\s*)+\|?", line)):
                cells = re.split(r"(?<!\\)\|", re.sub(r"^\||(?<!\\)\|$", "", line))
                blocks[-1][1].append([cell.strip().replace("\\|", "|") for cell in cells])
        elif heading:
            blocks.append(("h%d" % min(len(heading.group(1)), 3), heading.group(2)))
        elif box:
            # Signs that every Chinese font has.
            blocks.append(("text", ("□ " if box.group(1) == " " else "√ ") + box.group(2)))
        elif re.match(r"[-*+]\s", line):
            blocks.append(("item", line[2:].strip()))
        elif line and not re.fullmatch(r"-{3,}", line):
            blocks.append(("text", line))
        in_table = line.startswith("|")
    return blocks


def spans(text):
    """(text, is bold) pieces."""
    return [(piece, place % 2 == 1) for place, piece in enumerate(re.split(r"\*\*(.+?)\*\*", text)) if piece]


def plain(text):
    return "".join(piece for piece, _ in spans(text))


def lines_of(kind, value):
    if kind == "table":
        return ["  |  ".join(map(plain, row)) for row in value]
    return [("- " if kind == "item" else "") + plain(value)]


def wrap(text, width):
    """Lines of at most `width` half-width characters."""
    lines, used = [""], 0
    for word in re.findall(r"[!-~]{1,24}|.", text):
        size = len(word) if word.isascii() else 2
        if used + size > width and word not in "，。、；：！？）” ":
            lines, used = lines + [""], 0
        lines[-1] += word
        used += size
    return lines


def package(parts):
    """`parts` maps a name to (content type, XML, [(relation, name)]); the first is the main part."""
    def relations(targets):
        rows = "".join(
            f'<Relationship Id="rId{n}" Type="{RELATIONS}/{kind}" Target="/{name}"/>'
            for n, (kind, name) in enumerate(targets, 1)
        )
        return f'<Relationships xmlns="{SCHEMAS}package/2006/relationships">{rows}</Relationships>'

    types = "".join(f'<Override PartName="/{name}" ContentType="{OFFICE_TYPE}{part[0]}+xml"/>' for name, part in parts.items())
    files = {
        "[Content_Types].xml": f'<Types xmlns="{SCHEMAS}package/2006/content-types"><Default Extension="rels" '
        f'ContentType="application/vnd.openxmlformats-package.relationships+xml"/>{types}</Types>',
        "_rels/.rels": relations([("officeDocument", next(iter(parts)))]),
    }
    for name, (_, xml, targets) in parts.items():
        files[name] = xml
        if targets:
            files["%s/_rels/%s.rels" % tuple(name.rsplit("/", 1))] = relations(targets)
    data = io.BytesIO()
    with zipfile.ZipFile(data, "w", zipfile.ZIP_DEFLATED) as archive:
        for name, xml in files.items():
            archive.writestr(name, '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n' + xml)
    return data.getvalue()


def word_file(blocks):
    def paragraph(text, properties=""):
        runs = "".join(
            f'<w:r>{"<w:rPr><w:b/></w:rPr>" * bold}<w:t xml:space="preserve">{escape(piece)}</w:t></w:r>'
            for piece, bold in spans(text)
        )
        return f"<w:p><w:pPr>{properties}</w:pPr>{runs}</w:p>"

    def table(rows):
        columns = max(map(len, rows))
        sides = ("top", "left", "bottom", "right", "insideH", "insideV")
        borders = "".join(f'<w:{side} w:val="single" w:sz="4"/>' for side in sides)
        grid = f'<w:gridCol w:w="{9000 // columns}"/>' * columns
        cells = ("".join(f"<w:tc>{paragraph(cell)}</w:tc>" for cell in row + [""] * (columns - len(row))) for row in rows)
        return (
            f'<w:tbl><w:tblPr><w:tblW w:w="5000" w:type="pct"/><w:tblBorders>{borders}</w:tblBorders></w:tblPr>'
            f'<w:tblGrid>{grid}</w:tblGrid>{"".join(f"<w:tr>{row}</w:tr>" for row in cells)}</w:tbl><w:p/>'
        )

    def block(kind, value):
        if kind == "table":
            return table(value)
        if kind == "item":
            return paragraph("•\u00a0" + value, '<w:ind w:left="420" w:hanging="180"/>')
        return paragraph(value, f'<w:pStyle w:val="Heading{kind[1]}"/>' if kind[0] == "h" else "")

    space = f'xmlns:w="{SCHEMAS}wordprocessingml/2006/main"'
    styles = (
        '<w:docDefaults><w:rPrDefault><w:rPr><w:sz w:val="22"/><w:lang w:eastAsia="zh-CN"/></w:rPr></w:rPrDefault>'
        '<w:pPrDefault><w:pPr><w:spacing w:after="120"/></w:pPr></w:pPrDefault></w:docDefaults>'
    ) + "".join(
        f'<w:style w:type="paragraph" w:styleId="Heading{level}"><w:name w:val="heading {level}"/><w:pPr><w:keepNext/>'
        f'<w:spacing w:before="240" w:after="120"/><w:outlineLvl w:val="{level - 1}"/></w:pPr>'
        f'<w:rPr><w:b/><w:sz w:val="{size}"/></w:rPr></w:style>'
        for level, size in ((1, 36), (2, 30), (3, 26))
    )
    body = f'<w:document {space}><w:body>{"".join(block(*one) for one in blocks)}</w:body></w:document>'
    return package({
        "word/document.xml": ("wordprocessingml.document.main", body, [("styles", "word/styles.xml")]),
        "word/styles.xml": ("wordprocessingml.styles", f"<w:styles {space}>{styles}</w:styles>", []),
    })


def leads_outside(formula):
    """Whether it names another file, program or address. What the table says may come from a stranger's document."""
    without_texts = re.sub(r"""('[^']*')|"[^"]*\"""", r"\1", formula)
    return re.search(r"\b(WEBSERVICE|HYPERLINK|IMAGE|RTD)\s*\(|[\[|]", without_texts, re.I)


def excel_file(blocks):
    """Each table is a sheet, named after the heading above it. Other text stands in rows of its own."""
    def formula(text, place):
        try:
            value = book_values.value(*place)
        except CellError as error:
            return f'<c t="e"><f>{escape(text)}</f><v>{error}</v></c>'
        except NoResult:
            return f"<c><f>{escape(text)}</f></c>"
        if isinstance(value, bool):
            return f'<c t="b"><f>{escape(text)}</f><v>{int(value)}</v></c>'
        if isinstance(value, str):
            return f'<c t="str"><f>{escape(text)}</f><v>{escape(value)}</v></c>'
        return f"<c><f>{escape(text)}</f><v>{value:.15g}</v></c>"

    def cell(text, place):
        if text.startswith("=") and not leads_outside(text):
            return formula(text[1:], place)
        # Telephone numbers and codes with a leading zero stay texts.
        if re.fullmatch(r"-?(0|[1-9]\d{0,9})(\.\d+)?", text):
            return f"<c><v>{text}</v></c>"
        return f'<c t="inlineStr"><is><t>{escape(text)}</t></is></c>'

    sheets, title = {}, None
    for kind, value in blocks:
        if kind[0] == "h":
            title = re.sub(r"[][:*?/\\']", "_", plain(value))[:28]
            continue
        if title is not None or not sheets:
            name = title or "Sheet1"
            is_taken = name.lower() in map(str.lower, sheets)
            rows, title = sheets.setdefault(f"{name}-{len(sheets)}" if is_taken else name, []), None
        rows += [[]] * bool(rows and kind == "table") + [list(map(plain, row)) for row in (value if kind == "table" else [[value]])]
    if not sheets:
        sys.exit("no table in the input")
    space = f'xmlns="{SCHEMAS}spreadsheetml/2006/main"'
    names = [f"xl/worksheets/sheet{n}.xml" for n in range(1, len(sheets) + 1)]
    listed = "".join(f'<sheet name={quoteattr(name)} sheetId="{n}" r:id="rId{n}"/>' for n, name in enumerate(sheets, 1))
    book = f'<workbook {space} xmlns:r="{RELATIONS}"><sheets>{listed}</sheets><calcPr fullCalcOnLoad="1"/></workbook>'
    parts = {"xl/workbook.xml": ("spreadsheetml.sheet.main", book, [("worksheet", name) for name in names])}
    book_values = Workbook(sheets)
    for name, (sheet, rows) in zip(names, sheets.items()):
        data = "".join(
            f'<row r="{n + 1}">{"".join(cell(text, (sheet, n, column)) for column, text in enumerate(row))}</row>'
            for n, row in enumerate(rows)
        )
        columns = f'<cols><col min="1" max="{max(map(len, rows))}" width="18" customWidth="1"/></cols>'
        parts[name] = ("spreadsheetml.worksheet", f"<worksheet {space}>{columns}<sheetData>{data}</sheetData></worksheet>", [])
    return package(parts)


def slides_file(blocks):
    """Each heading begins a slide; what does not fit goes on under the same title."""
    slides = []
    for kind, value in blocks:
        if kind[0] == "h" or not slides:
            slides.append((plain(value) if kind[0] == "h" else "", []))
        for line in [] if kind[0] == "h" else lines_of(kind, value):
            if slides[-1][1] and sum(len(wrap(one, 80)) for one in slides[-1][1] + [line]) > 10:
                slides.append((slides[-1][0], []))
            slides[-1][1].append(line)

    def box(number, top, height, lines, size, is_bold):
        text = "".join(
            f'<a:p><a:pPr algn="l"><a:spcAft><a:spcPts val="900"/></a:spcAft></a:pPr><a:r>'
            f'<a:rPr lang="zh-CN" sz="{size}" b="{is_bold}"/><a:t>{escape(line)}</a:t></a:r></a:p>'
            for line in lines
        )
        return (
            f'<p:sp><p:nvSpPr><p:cNvPr id="{number}" name="Text {number}"/><p:cNvSpPr txBox="1"/><p:nvPr/></p:nvSpPr>'
            f'<p:spPr><a:xfrm><a:off x="720000" y="{top}"/><a:ext cx="10752000" cy="{height}"/></a:xfrm>'
            f'<a:prstGeom prst="rect"><a:avLst/></a:prstGeom></p:spPr><p:txBody><a:bodyPr wrap="square"/>{text}</p:txBody></p:sp>'
        )

    def page(tag, shapes="", rest=""):
        group = '<p:nvGrpSpPr><p:cNvPr id="1" name=""/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr/>'
        return f"<p:{tag} {space}><p:cSld><p:spTree>{group}{shapes}</p:spTree></p:cSld>{rest}</p:{tag}>"

    space = f'xmlns:a="{SCHEMAS}drawingml/2006/main" xmlns:p="{SCHEMAS}presentationml/2006/main" xmlns:r="{RELATIONS}"'
    master, layout, theme = "ppt/slideMasters/slideMaster1.xml", "ppt/slideLayouts/slideLayout1.xml", "ppt/theme/theme1.xml"
    names = [f"ppt/slides/slide{n}.xml" for n in range(1, len(slides) + 1)]
    listed = "".join(f'<p:sldId id="{256 + n}" r:id="rId{n + 3}"/>' for n in range(len(slides)))
    presentation = (
        f'<p:presentation {space}><p:sldMasterIdLst><p:sldMasterId id="2147483648" r:id="rId1"/></p:sldMasterIdLst>'
        f'<p:sldIdLst>{listed}</p:sldIdLst><p:sldSz cx="12192000" cy="6858000"/><p:notesSz cx="6858000" cy="9144000"/></p:presentation>'
    )
    accents = [f"accent{n}" for n in range(1, 7)] + ["hlink", "folHlink"]
    color_map = " ".join(f'{name}="{name}"' for name in accents)
    master_rest = (
        f'<p:clrMap bg1="lt1" tx1="dk1" bg2="lt2" tx2="dk2" {color_map}/>'
        '<p:sldLayoutIdLst><p:sldLayoutId id="2147483649" r:id="rId1"/></p:sldLayoutIdLst>'
    )
    parts = {
        "ppt/presentation.xml": (
            "presentationml.presentation.main",
            presentation,
            [("slideMaster", master), ("theme", theme)] + [("slide", name) for name in names],
        ),
        master: ("presentationml.slideMaster", page("sldMaster", "", master_rest), [("slideLayout", layout), ("theme", theme)]),
        layout: ("presentationml.slideLayout", page("sldLayout"), [("slideMaster", master)]),
        theme: ("theme", theme_xml(accents), []),
    }
    for name, (title, lines) in zip(names, slides):
        shapes = box(2, 2700000, 1400000, [title], 4400, 1)
        if lines:
            shapes = box(2, 450000, 900000, [title], 3200, 1) + box(3, 1450000, 4950000, lines, 2000, 0)
        parts[name] = ("presentationml.slide", page("sld", shapes), [("slideLayout", layout)])
    return package(parts)


def theme_xml(accents):
    """The least that PowerPoint takes for a theme."""
    values = dict({"dk1": "222222", "lt1": "FFFFFF", "dk2": "444444", "lt2": "EEEEEE"}, **dict.fromkeys(accents, "35608D"))
    colors = "".join(f'<a:{name}><a:srgbClr val="{value}"/></a:{name}>' for name, value in values.items())
    font = '<a:latin typeface="Arial"/><a:ea typeface=""/><a:cs typeface=""/>'
    fill = '<a:solidFill><a:schemeClr val="phClr"/></a:solidFill>'
    line, effect = f"<a:ln>{fill}</a:ln>", "<a:effectStyle><a:effectLst/></a:effectStyle>"
    return (
        f'<a:theme xmlns:a="{SCHEMAS}drawingml/2006/main" name="Plain"><a:themeElements><a:clrScheme name="Plain">{colors}</a:clrScheme>'
        f'<a:fontScheme name="Plain"><a:majorFont>{font}</a:majorFont><a:minorFont>{font}</a:minorFont></a:fontScheme>'
        f'<a:fmtScheme name="Plain"><a:fillStyleLst>{fill * 3}</a:fillStyleLst><a:lnStyleLst>{line * 3}</a:lnStyleLst>'
        f"<a:effectStyleLst>{effect * 3}</a:effectStyleLst><a:bgFillStyleLst>{fill * 3}</a:bgFillStyleLst></a:fmtScheme>"
        "</a:themeElements></a:theme>"
    )


def pdf_file(blocks):
    """A4 pages in the standard Chinese font of PDF, which the viewer supplies."""
    pages, top, used = [[]], 780, set()
    for kind, value in blocks:
        size = {"h1": 20, "h2": 16, "h3": 13}.get(kind, 11)
        for line in (one for text in lines_of(kind, value) for one in wrap(text, 940 // size)):
            top -= size * 1.7
            if top < 60:
                pages, top = pages + [[]], 780 - size * 1.7
            codes = ["%04X" % ord(character) for character in line if ord(character) <= 0xFFFF]
            used.update(codes)
            pages[-1].append(f"BT /F1 {size} Tf 60 {top:.1f} Td <{''.join(codes)}> Tj ET")
        top -= 6

    def stream(text):
        return f"<< /Length {len(text)} >>\nstream\n{text}\nendstream"

    characters = "".join(f"1 beginbfchar\n<{code}> <{code}>\nendbfchar\n" for code in sorted(used))
    objects = [
        "<< /Type /Catalog /Pages 2 0 R >>",
        f"<< /Type /Pages /Count {len(pages)} /Kids [{' '.join(f'{7 + 2 * n} 0 R' for n in range(len(pages)))}] >>",
        "<< /Type /Font /Subtype /Type0 /BaseFont /STSong-Light /Encoding /UniGB-UCS2-H /DescendantFonts [4 0 R] /ToUnicode 6 0 R >>",
        "<< /Type /Font /Subtype /CIDFontType0 /BaseFont /STSong-Light /FontDescriptor 5 0 R /DW 1000 /W [1 95 500]"
        " /CIDSystemInfo << /Registry (Adobe) /Ordering (GB1) /Supplement 2 >> >>",
        "<< /Type /FontDescriptor /FontName /STSong-Light /Flags 6 /FontBBox [-25 -254 1000 880] /ItalicAngle 0"
        " /Ascent 880 /Descent -120 /CapHeight 880 /StemV 93 >>",
        stream(
            "/CIDInit /ProcSet findresource begin\n12 dict begin\nbegincmap\n/CMapName /Adobe-Identity-UCS def\n/CMapType 2 def\n"
            f"1 begincodespacerange\n<0000> <FFFF>\nendcodespacerange\n{characters}endcmap\n"
            "CMapName currentdict /CMap defineresource pop\nend\nend"
        ),
    ]
    for lines in pages:
        objects.append(
            "<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Resources << /Font << /F1 3 0 R >> >>"
            f" /Contents {len(objects) + 2} 0 R >>"
        )
        objects.append(stream("\n".join(lines)))
    body, index = "%PDF-1.4\n", "0000000000 65535 f \n"
    for number, content in enumerate(objects, 1):
        index += f"{len(body):010} 00000 n \n"
        body += f"{number} 0 obj\n{content}\nendobj\n"
    count = len(objects) + 1
    return f"{body}xref\n0 {count}\n{index}trailer\n<< /Size {count} /Root 1 0 R >>\nstartxref\n{len(body)}\n%%EOF\n".encode()


def main(path):
    writer = {".docx": word_file, ".xlsx": excel_file, ".pptx": slides_file, ".pdf": pdf_file}.get(path.suffix.lower())
    if not writer:
        sys.exit(__doc__)
    blocks = parse(sys.stdin.buffer.read().decode("utf-8", "replace"))
    if not blocks:
        sys.exit("nothing on standard input")
    data = writer(blocks)
    try:
        with open(path, "xb") as file:
            file.write(data)
    except OSError as error:
        sys.exit(f"not written: {error}")
    print(path.as_uri())


if __name__ == "__main__":
    main(pathlib.Path(sys.argv[1] if len(sys.argv) == 2 else "").absolute())

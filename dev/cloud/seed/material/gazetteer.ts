/** A county's book of bridges, as an old typesetting system wrote it: the Chinese fonts are named, not embedded. */
const BRIDGES: readonly (readonly [name: string, text: string])[] = [
  [
    '凡例',
    '本卷记县境木拱廊桥，以水系为序。桥名从石碑，碑不存者从梁上墨书，墨书漫漶者从乡人所称。\n跨度以两岸桥台净距计，长以桥屋计，皆用旧尺，三尺为一米。\n已毁之桥，知其址者仍记，使后来者可寻。',
  ],
  [
    '济川桥',
    '在县西二十里。乾隆三十年建，嘉庆六年大水，桥屋去其半，次年重修。长十二丈，跨八丈九尺，为一县之冠。\n桥屋十七间，中三间起重檐，祀真武。梁上墨书主墨木匠三人，皆姓张。',
  ],
  [
    '步月桥',
    '在县西南三十五里，溪狭而深。始建无考，道光二年重建。长六丈，九间，两头各有大樟一株。\n历次大水，上下诸桥皆坏，独此桥无恙。乡人云，桥台凿在整石上。',
  ],
  [
    '双溪桥',
    '在双溪合流处，旧为石墩木梁，屡修屡圮。光绪八年邑人募钱改木拱，始安。\n桥上有市，逢三逢八。卖茶者一家，自建桥至今未换。',
  ],
  ['听雨桥', '在县北山中。桥屋低，瓦厚，雨声如在头上，因名。\n咸丰间毁于火，同治四年照旧样重建，用杉四百余根。'],
  ['附：匠人', '造桥之匠，主墨一人，副墨二人，余者锯、凿、搬运，多至四十人。\n主墨之名写在梁上，写了便要管一辈子。'],
]

/**
 * 28 characters of 16 points take 448, so a line that starts at 60 ends at 508 on a page 568 wide.
 */
const PER_LINE = 28
const LINE_HEIGHT = 24

/** Text in the encoding of the font's character map. */
const hex = (text: string): string => `<${Buffer.from(text, 'utf16le').swap16().toString('hex')}>`

/**
 * An object's number is its place in the list, counted from 1, and references are written before
 * their targets exist. The order of the add calls is therefore fixed: catalog, pages, two fonts of
 * two objects each, outline, info, a filler, then three objects for each chapter.
 */
export function makeGazetteer(): Buffer {
  const objects: string[] = []
  const add = (body: string) => objects.push(body)
  // Page, contents and outline entry follow each other, so pages are 10, 13, 16 and entry() gives
  // 12, 15, 18.
  const pageNumber = (i: number) => 10 + i * 3
  add('<< /Type /Catalog /Pages 2 0 R /Outlines 7 0 R /PageMode /UseOutlines >>')
  add(
    `<< /Type /Pages /Count ${BRIDGES.length} /Kids [${BRIDGES.map((_one, i) => `${pageNumber(i)} 0 R`).join(' ')}] >>`,
  )
  for (const [font, flags] of [
    ['STSong-Light', 6],
    ['STHeiti-Regular', 4],
  ] as const) {
    const own = objects.length + 1
    add(
      `<< /Type /Font /Subtype /Type0 /BaseFont /${font} /Encoding /UniGB-UTF16-H /DescendantFonts [${own + 1} 0 R] >>`,
    )
    add(
      `<< /Type /Font /Subtype /CIDFontType0 /BaseFont /${font} /CIDSystemInfo << /Registry (Adobe) /Ordering (GB1) /Supplement 5 >> /DW 1000 /FontDescriptor << /Type /FontDescriptor /FontName /${font} /Flags ${flags} /FontBBox [-25 -254 1000 880] /ItalicAngle 0 /Ascent 880 /Descent -120 /CapHeight 880 /StemV 93 >> >>`,
    )
  }
  const entry = (i: number) => `${pageNumber(i) + 2} 0 R`
  add(`<< /Type /Outlines /First ${entry(0)} /Last ${entry(BRIDGES.length - 1)} /Count ${BRIDGES.length} >>`)
  add(`<< /Title ${hex('\ufeff县志·桥梁卷')} >>`)
  // Fills number 9, so that the first page really is object 10.
  add('null')
  for (const [i, [name, text]] of BRIDGES.entries()) {
    // Indents and cuts each paragraph: 60 characters plus the indent make 62, set as lines of 28,
    // 28 and 6.
    const lines = text.split('\n').flatMap((paragraph) => {
      const signs = Array.from(`　　${paragraph}`)
      return Array.from({ length: Math.ceil(signs.length / PER_LINE) }, (_none, at) =>
        signs.slice(at * PER_LINE, (at + 1) * PER_LINE).join(''),
      )
    })
    // Td moves relative to the start of the previous line, so the title stands at 740, the first
    // line at 696, and each further one 24 lower.
    const drawn = `BT /F2 20 Tf 60 740 Td ${hex(name)} Tj /F1 16 Tf 0 -20 Td ${lines.map((line) => `0 -${LINE_HEIGHT} Td ${hex(line)} Tj`).join(' ')} ET`
    const own = pageNumber(i)
    add(
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 568 800] /Contents ${own + 1} 0 R /Resources << /Font << /F1 3 0 R /F2 5 0 R >> >> >>`,
    )
    add(`<< /Length ${drawn.length} >>\nstream\n${drawn}\nendstream`)
    // The first chapter has no predecessor and the last no successor; the false values are
    // filtered out before joining.
    const beside = [i > 0 && `/Prev ${entry(i - 1)}`, i < BRIDGES.length - 1 && `/Next ${entry(i + 1)}`]
    add(
      `<< /Title ${hex(`\ufeff${name}`)} /Parent 7 0 R ${beside.filter(Boolean).join(' ')} /Dest [${own} 0 R /Fit] >>`,
    )
  }
  let text = '%PDF-1.5\n'
  const places = objects.map((body, i) => {
    // The table needs byte offsets. Characters can be counted instead because everything written
    // is ASCII.
    const place = text.length
    text += `${i + 1} 0 obj\n${body}\nendobj\n`
    // An entry must be exactly 20 bytes, including the space before the line break.
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  const table = `xref\n0 ${places.length + 1}\n0000000000 65535 f \n${places.join('')}`
  // text still ends before the table, so its length is the place where the table begins.
  const trailer = `trailer\n<< /Size ${places.length + 1} /Root 1 0 R /Info 8 0 R >>\nstartxref\n${text.length}\n%%EOF\n`
  return Buffer.from(text + table + trailer, 'latin1')
}

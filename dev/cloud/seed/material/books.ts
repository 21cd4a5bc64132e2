/*
 * Writes the sample books into one folder: plain text, EPUBs, two PDFs and a Word contract. Most
 * start as chapters, pairs of heading and text in which a line break separates paragraphs.
 * makeBooks goes through the kinds one after the other, with writeEpub packing the EPUBs and the
 * browser page printing the illustrated PDF. The folder is read as well as written: the covers and
 * three drawings must already be in it, or the run stops with an error.
 */
import { createWriteStream, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { Document, HeadingLevel, Packer, Paragraph } from 'docx'
import type { Page } from 'playwright'
import { ZipFile } from 'yazl'
import { type Chapters, SAMPLE_EPUBS, SAMPLE_TXTS } from './book_texts.ts'
import { makeGazetteer } from './gazetteer.ts'
import { SAMPLE_TEXTS } from './sample_texts.ts'

/** Old texts that belong to everybody. */
const ESSAYS: Chapters = [
  [
    '桃花源记',
    '晋太元中，武陵人捕鱼为业。缘溪行，忘路之远近。忽逢桃花林，夹岸数百步，中无杂树，芳草鲜美，落英缤纷。渔人甚异之，复前行，欲穷其林。\n林尽水源，便得一山，山有小口，仿佛若有光。便舍船，从口入。初极狭，才通人。复行数十步，豁然开朗。土地平旷，屋舍俨然，有良田、美池、桑竹之属。阡陌交通，鸡犬相闻。其中往来种作，男女衣着，悉如外人。黄发垂髫，并怡然自乐。\n见渔人，乃大惊，问所从来。具答之。便要还家，设酒杀鸡作食。村中闻有此人，咸来问讯。自云先世避秦时乱，率妻子邑人来此绝境，不复出焉，遂与外人间隔。问今是何世，乃不知有汉，无论魏晋。此人一一为具言所闻，皆叹惋。余人各复延至其家，皆出酒食。停数日，辞去。此中人语云：“不足为外人道也。”\n既出，得其船，便扶向路，处处志之。及郡下，诣太守，说如此。太守即遣人随其往，寻向所志，遂迷，不复得路。\n南阳刘子骥，高尚士也，闻之，欣然规往。未果，寻病终。后遂无问津者。',
  ],
  [
    '陋室铭',
    '山不在高，有仙则名。水不在深，有龙则灵。斯是陋室，惟吾德馨。苔痕上阶绿，草色入帘青。谈笑有鸿儒，往来无白丁。可以调素琴，阅金经。无丝竹之乱耳，无案牍之劳形。南阳诸葛庐，西蜀子云亭。孔子云：何陋之有？',
  ],
  [
    '小石潭记',
    '从小丘西行百二十步，隔篁竹，闻水声，如鸣珮环，心乐之。伐竹取道，下见小潭，水尤清冽。全石以为底，近岸，卷石底以出，为坻，为屿，为嵁，为岩。青树翠蔓，蒙络摇缀，参差披拂。\n潭中鱼可百许头，皆若空游无所依，日光下澈，影布石上。佁然不动，俶尔远逝，往来翕忽，似与游者相乐。\n潭西南而望，斗折蛇行，明灭可见。其岸势犬牙差互，不可知其源。\n坐潭上，四面竹树环合，寂寥无人，凄神寒骨，悄怆幽邃。以其境过清，不可久居，乃记之而去。',
  ],
  [
    '爱莲说',
    '水陆草木之花，可爱者甚蕃。晋陶渊明独爱菊。自李唐来，世人甚爱牡丹。予独爱莲之出淤泥而不染，濯清涟而不妖，中通外直，不蔓不枝，香远益清，亭亭净植，可远观而不可亵玩焉。\n予谓菊，花之隐逸者也；牡丹，花之富贵者也；莲，花之君子者也。噫！菊之爱，陶后鲜有闻。莲之爱，同予者何人？牡丹之爱，宜乎众矣。',
  ],
  [
    '记承天寺夜游',
    '元丰六年十月十二日夜，解衣欲睡，月色入户，欣然起行。念无与为乐者，遂至承天寺寻张怀民。怀民亦未寝，相与步于中庭。庭下如积水空明，水中藻荇交横，盖竹柏影也。何夜无月？何处无竹柏？但少闲人如吾两人者耳。',
  ],
  [
    '湖心亭看雪',
    '崇祯五年十二月，余住西湖。大雪三日，湖中人鸟声俱绝。是日更定矣，余拏一小舟，拥毳衣炉火，独往湖心亭看雪。雾凇沆砀，天与云与山与水，上下一白。湖上影子，惟长堤一痕、湖心亭一点，与余舟一芥，舟中人两三粒而已。\n到亭上，有两人铺毡对坐，一童子烧酒炉正沸。见余大喜曰：“湖中焉得更有此人！”拉余同饮。余强饮三大白而别。问其姓氏，是金陵人，客此。及下船，舟子喃喃曰：“莫说相公痴，更有痴似相公者。”',
  ],
]

/**
 * The order here is the reading order, and writeEpub numbers the chapters c1, c2 and c3 from it.
 */
const TEA: Chapters = [
  [
    '一之源',
    '茶者，南方之嘉木也。一尺、二尺乃至数十尺。其巴山峡川，有两人合抱者，伐而掇之。其树如瓜芦，叶如栀子，花如白蔷薇，实如栟榈，茎如丁香，根如胡桃。',
  ],
  [
    '五之煮',
    '其水，用山水上，江水中，井水下。\n其沸，如鱼目，微有声，为一沸；缘边如涌泉连珠，为二沸；腾波鼓浪，为三沸。已上，水老，不可食也。',
  ],
  [
    '六之饮',
    '翼而飞，毛而走，呿而言，此三者俱生于天地间，饮啄以活，饮之时义远矣哉！至若救渴，饮之以浆；蠲忧忿，饮之以酒；荡昏寐，饮之以茶。',
  ],
]

/** Writes one book of each kind that the shelf opens: text, EPUB, PDF and a Word document. */
export async function makeBooks(page: Page, folder: string): Promise<void> {
  // The first essay becomes "第一篇 桃花源记". The string holds six numerals for six essays; a seventh
  // essay needs another one there. Each paragraph is indented by two full-width spaces, as Chinese
  // books do.
  const essays = ESSAYS.map(
    ([title, text], i) => `第${'一二三四五六'[i]}篇 ${title}\n\n${paragraphs(text, '　　').join('\n')}`,
  )
  writeFileSync(join(folder, 'wen.txt'), `${essays.join('\n\n\n')}\n`)

  // The short name decides three things: the EPUB's file name, its identifier, and the cover it
  // looks for. 'tea' therefore needs cover_tea.jpg in the folder.
  for (const [name, title, author, chapters] of [['tea', '茶经选读', '陆羽', TEA] as const, ...SAMPLE_EPUBS])
    await writeEpub(folder, name, title, author, chapters)
  // These headings are written as they stand, without the counted "第…篇" that the essays get. The
  // name carries no extension.
  for (const [name, chapters] of SAMPLE_TXTS) {
    const texts = chapters.map(([title, text]) => `${title}\n\n${paragraphs(text, '　　').join('\n')}`)
    writeFileSync(join(folder, `${name}.txt`), `${texts.join('\n\n\n')}\n`)
  }

  // The pictures travel inside the HTML as data urls, because a page filled with setContent has no
  // folder to load files from.
  const picture = (file: string) =>
    `<img src="data:image/${file.endsWith('png') ? 'png' : 'jpeg'};base64,${readFileSync(join(folder, file)).toString('base64')}">`
  // The text is found by its exact name. If the note is renamed, the section silently keeps its
  // picture and loses its paragraphs.
  const arch = SAMPLE_TEXTS.find(({ name }) => name === '木拱是怎么编起来的')?.text ?? ''
  // Leaves out blank lines, pictures, subheadings and quotations. Of the rest, the marks for bold,
  // highlight and list items are removed further down, so "- **甲**乙" prints as "甲乙".
  const text = arch.split('\n').filter((line) => line && !/^(!|##|>)/.test(line))
  await page.setContent(`<style>@page{size:A5;margin:18mm}body{font:12pt/1.9 'Noto Serif CJK SC'}img{width:100%}section{break-after:page}h1{margin-top:50mm;text-align:center}</style>
    <section><h1>木拱桥图说</h1></section><section><h2>一　桥</h2>${picture('covered_bridge.jpg')}<p>九开间，中间起一重檐。雨天桥上比桥下热闹。</p></section>
    <section><h2>二　编木</h2>${picture('woven_arch.png')}${text.map((line) => `<p>${line.replaceAll(/\*\*|==|^- /g, '')}</p>`).join('')}</section>
    <section><h2>三　结构</h2>${picture('mind_chapter.png')}</section>`)
  // preferCSSPageSize makes the A5 of the style sheet count; otherwise Playwright prints on
  // Letter. The outline is built from the h1 and h2 headings, so these double as the PDF's
  // bookmarks.
  writeFileSync(join(folder, 'bridge.pdf'), await page.pdf({ preferCSSPageSize: true, outline: true, tagged: true }))

  writeFileSync(join(folder, 'gazetteer.pdf'), makeGazetteer())

  const contract = new Document({
    sections: [
      {
        children: [
          new Paragraph({ text: '印刷合同（草稿）', heading: HeadingLevel.HEADING_1 }),
          new Paragraph('一、书名：廊桥（暂定）。开本 16 开，240 页，印数四千册。'),
          new Paragraph('二、内文用纸以双方签字的纸样为准，编号乙。'),
          new Paragraph('三、交货二十五天，从付印单签字的第二天算起。'),
        ],
      },
    ],
  })
  writeFileSync(join(folder, 'contract.docx'), await Packer.toBuffer(contract))
}

/**
 * Always gives at least one line: an empty text becomes one paragraph holding just the indent.
 * writeEpub calls it without an indent, since there each line gets a p element.
 */
const paragraphs = (text: string, indent = '') => text.split('\n').map((line) => indent + line)

async function writeEpub(
  folder: string,
  name: string,
  title: string,
  author: string,
  chapters: Chapters,
): Promise<void> {
  const zip = new ZipFile()
  // The fixed time keeps the moment of the run out of the archive. Entries land in the file in the
  // order of these calls.
  const add = (path: string, content: string | Buffer, compress = true) =>
    zip.addBuffer(Buffer.from(content), path, { compress, mtime: new Date('2026-01-01') })
  // Heading and body go in as they are, so they must already be well-formed XML.
  const xhtml = (heading: string, body: string) =>
    `<?xml version="1.0" encoding="utf-8"?><html xmlns="http://www.w3.org/1999/xhtml" xmlns:epub="http://www.idpf.org/2007/ops"><head><title>${heading}</title></head><body>${body}</body></html>`
  // One id serves as manifest id, spine reference, file name and link target, so the four agree as
  // long as they are all built from this list.
  const ids = chapters.map((_chapter, i) => `c${i + 1}`)
  // The EPUB container format wants this entry first and uncompressed, so that a reader can
  // recognise the file by its opening bytes. Nothing may be added before it.
  add('mimetype', 'application/epub+zip', false)
  add(
    'META-INF/container.xml',
    '<?xml version="1.0"?><container version="1.0" xmlns="urn:oasis:names:tc:opendocument:xmlns:container"><rootfiles><rootfile full-path="book.opf" media-type="application/oebps-package+xml"/></rootfiles></container>',
  )
  // The contents and the cover are each declared twice: nav and cover-image for EPUB 3, the ncx
  // and the cover meta for older readers. The spine sets the reading order.
  add(
    'book.opf',
    `<?xml version="1.0" encoding="utf-8"?><package xmlns="http://www.idpf.org/2007/opf" version="3.0" unique-identifier="id"><metadata xmlns:dc="http://purl.org/dc/elements/1.1/"><dc:identifier id="id">strivo-dev-${name}</dc:identifier><dc:title>${title}</dc:title><dc:creator>${author}</dc:creator><dc:language>zh</dc:language><meta property="dcterms:modified">2026-01-01T00:00:00Z</meta><meta name="cover" content="cover"/></metadata><manifest><item id="nav" href="nav.xhtml" media-type="application/xhtml+xml" properties="nav"/><item id="ncx" href="toc.ncx" media-type="application/x-dtbncx+xml"/><item id="cover" href="cover.jpg" media-type="image/jpeg" properties="cover-image"/>${ids.map((id) => `<item id="${id}" href="${id}.xhtml" media-type="application/xhtml+xml"/>`).join('')}</manifest><spine toc="ncx">${ids.map((id) => `<itemref idref="${id}"/>`).join('')}</spine></package>`,
  )
  const entries = chapters.map(([heading], i) => `<li><a href="${ids[i]}.xhtml">${heading}</a></li>`)
  add('nav.xhtml', xhtml(title, `<nav epub:type="toc"><ol>${entries.join('')}</ol></nav>`))
  // Repeats the contents list in the older form. playOrder counts from 1, as the ids do.
  const points = chapters.map(
    ([heading], i) =>
      `<navPoint id="${ids[i]}" playOrder="${i + 1}"><navLabel><text>${heading}</text></navLabel><content src="${ids[i]}.xhtml"/></navPoint>`,
  )
  add(
    'toc.ncx',
    `<?xml version="1.0" encoding="utf-8"?><ncx xmlns="http://www.daisy.org/z3986/2005/ncx/" version="2005-1"><head><meta name="dtb:uid" content="strivo-dev-${name}"/></head><docTitle><text>${title}</text></docTitle><navMap>${points.join('')}</navMap></ncx>`,
  )
  add('cover.jpg', readFileSync(join(folder, `cover_${name}.jpg`)))
  for (const [i, [heading, text]] of chapters.entries())
    add(
      `${ids[i]}.xhtml`,
      xhtml(
        heading,
        `<h1>${heading}</h1>${paragraphs(text)
          .map((line) => `<p>${line}</p>`)
          .join('')}`,
      ),
    )
  // end() says that no more entries follow; without it the output stream would never finish.
  // Awaiting the pipeline means the book is completely on disk when writeEpub returns, and a write
  // error reaches the caller.
  zip.end()
  await pipeline(zip.outputStream, createWriteStream(join(folder, `${name}.epub`)))
}

/*
 * Builds the sample pictures as SVG strings. Each drawing is a function without input from outside
 * or chance, so the same code gives the same picture in every run; what looks scattered comes from
 * multiplication and remainder. Two tables map file names to these functions: DRAWINGS for
 * finished pictures and PAGE_LAYERS for typed pages that still need another layer. Nothing is
 * drawn until a caller picks an entry and calls it. In SVG later elements cover earlier ones, so
 * the order inside the strings matters.
 */
import { COVER_DRAWINGS } from './covers.ts'
import { PAGE_TEXTS } from './handwriting.ts'
import { MIND_MAPS, mindTree, type MindNode } from './mind_maps.ts'

/** The pictures in the sample notes, as SVG; `pictures.ts` turns them into files. */
const INK = '#2b3440'

/** A covered bridge over a river, in ink and thin washes. */
function coveredBridge(): string {
  // Ten posts from 330 to 1266, each 9 wide, which keeps them on the floor that spans 300 to 1300.
  // Changing the step or the count must respect these ends.
  const posts = Array.from({ length: 10 }, (_, i) => 330 + i * 104)
  // Boards 13 wide at a step of 21 leave gaps of 8, through which the background shows.
  const planks = Array.from({ length: 46 }, (_, i) => 322 + i * 21)
  const tiles = Array.from({ length: 62 }, (_, i) => 268 + i * 17.4)
  // Outline and opacity of the far and the near range. Where they overlap the washes add up and
  // look darker, and the mist drawn afterwards fades their feet into the paper colour.
  const hills = [
    ['M0 420 Q180 250 360 360 T720 300 T1100 350 T1600 260 V640 H0Z', 0.1],
    ['M0 500 Q220 380 470 450 T960 400 T1600 440 V660 H0Z', 0.14],
  ]
  const beam = (x1: number, y1: number, x2: number, y2: number, width = 13) =>
    `<path d="M${x1} ${y1}L${x2} ${y2}" stroke="${INK}" stroke-width="${width}" stroke-linecap="round"/>`
  // The ink filter pushes the edges of its group about by up to 3.5 units, with a fixed seed, so
  // ruled lines look hand-drawn. Ripples and rain stay outside it. Their places come from
  // remainders: the fourth ripple starts at 360 + 669 % 640 = 389, the eighth raindrop at 1603 %
  // 1600 = 3.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="1600" height="1000" viewBox="0 0 1600 1000">
  <defs><filter id="ink" x="-5%" y="-5%" width="110%" height="110%"><feTurbulence baseFrequency=".035" numOctaves="2" seed="7"/><feDisplacementMap in="SourceGraphic" scale="7"/></filter>
  <linearGradient id="mist" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#f6f3ea" stop-opacity="0"/><stop offset="1" stop-color="#f6f3ea"/></linearGradient></defs>
  <rect width="1600" height="1000" fill="#f6f3ea"/>
  ${hills.map(([path, tone]) => `<path d="${path}" fill="${INK}" opacity="${tone}"/>`).join('')}
  <rect y="420" width="1600" height="240" fill="url(#mist)"/>
  <g filter="url(#ink)">
    <path d="M0 640 Q150 600 300 640 L340 760 Q200 800 0 790Z M1600 640 Q1450 600 1300 640 L1262 760 Q1400 800 1600 790Z" fill="${INK}" opacity=".55"/>
    ${beam(330, 735, 560, 590)}${beam(560, 590, 1040, 590)}${beam(1040, 590, 1270, 735)}
    ${beam(330, 690, 480, 612, 10)}${beam(480, 612, 700, 570, 10)}${beam(700, 570, 900, 570, 10)}${beam(900, 570, 1120, 612, 10)}${beam(1120, 612, 1270, 690, 10)}
    <rect x="300" y="540" width="1000" height="22" fill="${INK}"/>
    ${posts.map((x) => `<rect x="${x}" y="400" width="9" height="145" fill="${INK}"/>`).join('')}
    ${planks.map((x) => `<rect x="${x}" y="470" width="13" height="72" fill="#7a5b3f" opacity=".75"/>`).join('')}
    <path d="M250 410 Q300 400 345 352 H1255 Q1300 400 1350 410 Q800 398 250 410Z" fill="${INK}"/>
    <path d="M640 352 Q680 340 706 296 H894 Q920 340 960 352Z" fill="${INK}"/>
    ${tiles.map((x) => `<path d="M${x + 34} 356L${x} 404" stroke="#f6f3ea" stroke-width="1.4" opacity=".4"/>`).join('')}
    <path d="M700 292q100 -16 200 0" stroke="${INK}" stroke-width="9" fill="none"/>
    <path d="M760 470h80v70h-80z" fill="#f6f3ea" opacity=".5"/><circle cx="800" cy="496" r="9" fill="#b5523b"/><path d="M792 506h16l5 36h-26z" fill="#b5523b"/>
  </g>
  <g stroke="${INK}" opacity=".3" fill="none" stroke-width="3">
    ${Array.from({ length: 17 }, (_, i) => `<path d="M${360 + ((i * 223) % 640)} ${800 + i * 10}q60 -9 130 0t${90 + ((i * 37) % 90)} 0"/>`).join('')}
  </g>
  <path d="M420 790 Q800 700 1180 790 L1100 850 H500Z" fill="${INK}" opacity=".09"/>
  <g stroke="${INK}" stroke-width="2" opacity=".35">${Array.from({ length: 70 }, (_, i) => `<path d="M${(i * 229) % 1600} ${(i * 97) % 560}l-7 34"/>`).join('')}</g>
</svg>`
}

/** How the beams of a woven arch hold each other. */
function wovenArch(): string {
  const line = (d: string, colour: string) =>
    `<path d="${d}" stroke="${colour}" stroke-width="22" stroke-linecap="round" fill="none"/>`
  // The corners of the two arches: the first two belong to the three-part beam, the other four to
  // the five-part one. They repeat the numbers in the paths below, so moving an arch means
  // changing both.
  const heads = [
    [430, 330],
    [770, 330],
    [330, 395],
    [530, 285],
    [670, 285],
    [870, 395],
  ]
  const label = (x: number, y: number, text: string, colour: string) =>
    `<text x="${x}" y="${y}" font-size="34" font-family="Noto Sans CJK SC" fill="${colour}">${text}</text>`
  // The blue arch is drawn over the brown one, and the circles come after both, so they cover the
  // joints.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="640" viewBox="0 0 1200 640">
  <rect width="1200" height="640" fill="#fff"/>
  <path d="M60 520h120l60 90H60zM1140 520h-120l-60 90h180z" fill="#d9dce1"/>
  ${line('M190 520L430 330L770 330L1010 520', '#7a5b3f')}
  ${line('M170 490L330 395L530 285L670 285L870 395L1030 490', '#3a6ea5')}
  ${heads.map(([x, y]) => `<circle cx="${x}" cy="${y}" r="17" fill="#fff" stroke="#2b3440" stroke-width="7"/>`).join('')}
  <path d="M120 225H1080" stroke="#2b3440" stroke-width="14"/>
  ${[200, 360, 520, 680, 840, 1000].map((x) => `<path d="M${x} 232V300" stroke="#2b3440" stroke-width="5" stroke-dasharray="9 8"/>`).join('')}
  ${label(500, 400, '三节苗', '#7a5b3f')}${label(905, 380, '五节苗', '#3a6ea5')}${label(120, 200, '桥面', '#2b3440')}
  <circle cx="134" cy="86" r="13" fill="#fff" stroke="#2b3440" stroke-width="6"/>${label(164, 98, '牛头：横放的短梁，两套拱在这里互相压住', '#2b3440')}
</svg>`
}

/** Four sheets of paper with the same pencil line on each. */
function paperSamples(): string {
  // Name, colour and grip. The grip is used directly as the opacity of the pencil line, so it must
  // stay between 0 and 1.
  const papers = [
    ['甲', '#f1e2b8', 0.9],
    ['乙', '#f5ecd6', 0.95],
    ['丙', '#f3f1ea', 0.5],
    ['丁', '#fdfdfd', 0.25],
  ] as const
  // The sheets start at 70, 355, 640 and 925; each is 250 wide, which leaves 35 between them
  // before tilting. The list of tilts has four values, so a fifth sheet needs one more, and a
  // wider picture. Below a grip of 0.6 the line breaks into dashes, as on 丙 and 丁; the hatching is
  // fainter still, 0.9 giving 0.63.
  const sheet = ([name, colour, grip]: (typeof papers)[number], i: number) => `
  <g transform="translate(${70 + i * 285} 60) rotate(${[-2, 1, -1, 2][i]})">
    <rect x="8" y="10" width="250" height="350" fill="#000" opacity=".12"/><rect width="250" height="350" fill="${colour}"/>
    <text x="24" y="62" font-size="40" font-family="Noto Serif CJK SC" fill="#444">${name}</text>
    <path d="M30 150q20 -40 45 0t45 0t45 0t45 0" stroke="#3b3b3b" stroke-width="5" fill="none" opacity="${grip}" stroke-dasharray="${grip < 0.6 ? '7 3' : 'none'}"/>
    ${Array.from({ length: 16 }, (_, n) => `<path d="M${30 + n * 12} 300l26 -70" stroke="#3b3b3b" stroke-width="3" opacity="${grip * 0.7}"/>`).join('')}
  </g>`
  return `<svg xmlns="http://www.w3.org/2000/svg" width="1240" height="480" viewBox="0 0 1240 480"><rect width="1240" height="480" fill="#8d7862"/>${papers.map(sheet).join('')}</svg>`
}

/** Radish strips drying on a bamboo tray. */
function radishTray(): string {
  // Places the strips like seeds in a sunflower: each turns on by the golden angle, and the
  // distance grows with the root of the index, so they lie evenly dense from the middle outwards.
  // The last one is about 226 away, stretched to 340 across and 215 down, which stays inside the
  // tray of 430 by 285.
  const strips = Array.from({ length: 90 }, (_, i) => {
    const [angle, distance] = [i * 2.39996, 24 * Math.sqrt(i)]
    const [x, y] = [500 + Math.cos(angle) * distance * 1.5, 330 + Math.sin(angle) * distance * 0.95]
    // Every third strip is a little darker. The strip turns around its corner, so the same rounded
    // x and y must appear in the rotation.
    return `<rect x="${x.toFixed()}" y="${y.toFixed()}" width="58" height="15" rx="7" fill="${i % 3 ? '#f8f3e4' : '#efe3c4'}" stroke="#cdb98a" transform="rotate(${(i * 47) % 180} ${x.toFixed()} ${y.toFixed()})"/>`
  })
  // Each step draws one upright and one level line. They run past the round tray and are cut by
  // the clip path; the strips lie outside the clipped group.
  const weave = Array.from(
    { length: 26 },
    (_, i) => `<path d="M${60 + i * 34} 40V620M60 ${40 + i * 24}H940" stroke="#a9824c" stroke-width="5" opacity=".4"/>`,
  )
  return `<svg xmlns="http://www.w3.org/2000/svg" width="1000" height="660" viewBox="0 0 1000 660"><rect width="1000" height="660" fill="#e8eadf"/>
  <clipPath id="tray"><ellipse cx="500" cy="330" rx="430" ry="285"/></clipPath>
  <ellipse cx="508" cy="342" rx="446" ry="300" fill="#000" opacity=".15"/><ellipse cx="500" cy="330" rx="446" ry="300" fill="#b98d52"/>
  <g clip-path="url(#tray)"><rect width="1000" height="660" fill="#d9b273"/>${weave.join('')}</g>${strips.join('')}</svg>`
}

/** A mind map as the page would show it: the root at the left, branches to the right. */
function mindMap(root: MindNode): string {
  const colours = ['#4a7fb5', '#b5734a', '#5b9a68', '#8a6bb1', '#b5564a', '#4a9aa5']
  const parts: string[] = []
  // Counts the leaves placed so far. All calls of node() share it, and it also decides the height
  // of the picture.
  let row = 0
  // Places a branch from its leaves upwards and answers the height of its middle. Children go
  // first because a parent stands halfway between its highest and lowest child: two leaves at 50
  // and 112 put their parent at 81.
  const node = ({ data, children }: MindNode, depth: number, colour: string): number => {
    const x = 40 + depth * 300
    // The root gives each child the next colour, starting over after six; deeper nodes pass on the
    // colour they got, so a branch keeps one colour.
    const ends = children.map((child, i) =>
      node(child, depth + 1, depth ? colour : (colours[i % colours.length] ?? colour)),
    )
    const y = ends.length ? (Math.min(...ends) + Math.max(...ends)) / 2 : 50 + row++ * 62
    // An estimate of 21 a character plus padding, made for Chinese text at size 20. Columns are
    // 300 apart: twelve characters take 280, while thirteen take 301 and would touch the next
    // column.
    const width = 28 + data.text.length * 21
    // Lines go to the front of the list and boxes to the end, so every box is painted over the
    // lines.
    for (const [i, end] of ends.entries())
      parts.unshift(
        `<path d="M${x + width} ${y}C${x + 260} ${y} ${x + 230} ${end} ${x + 300} ${end}" fill="none" stroke="${depth ? colour : colours[i % colours.length]}" stroke-width="3"/>`,
      )
    const [fill, ink] = depth === 0 ? ['#2b3440', '#fff'] : depth === 1 ? [colour, '#fff'] : ['#f3f5f8', '#2b3440']
    parts.push(
      `<rect x="${x}" y="${y - 21}" width="${width}" height="42" rx="8" fill="${fill}"/><text x="${x + 14}" y="${y + 7}" font-size="20" fill="${ink}">${data.text}</text>`,
    )
    return y
  }
  // Has to run before the height is worked out, since it fills both the parts and the row count.
  // Two leaves give 60 + 2 * 62 = 184.
  node(root, 0, '#2b3440')
  const height = 60 + row * 62
  return `<svg xmlns="http://www.w3.org/2000/svg" width="1400" height="${height}" viewBox="0 0 1400 ${height}" font-family="Noto Sans CJK SC"><rect width="1400" height="${height}" fill="#fff"/>${parts.join('')}</svg>`
}

/** The typed half of a mixture page, for its thumbnail. */
function pageText(source: string): string {
  const rows = source.split('\n').map((line, i) => {
    // The checkbox is tried before the plain dash; the other way round "- [x] " would lose just
    // its dash and leave "[x] " in the text.
    const text = line.replace(/^(# |- \[.] |- )/, '').replaceAll('**', '')
    // Goes from the narrowest test to the widest, because "- [x]" also begins with "- [" and "- ".
    // So "- [x] **纸**" becomes "☑ 纸".
    const sign = line.startsWith('- [x]') ? '☑ ' : line.startsWith('- [') ? '☐ ' : line.startsWith('- ') ? '• ' : ''
    const isTitle = line.startsWith('# ')
    // A blank line draws nothing but still takes its 57 units, which keeps the gaps of the source.
    return `<text x="470" y="${210 + i * 57}" font-size="${isTitle ? 57 : 49}" font-weight="${isTitle ? 700 : 400}">${sign}${text}</text>`
  })
  return `<svg xmlns="http://www.w3.org/2000/svg" width="2560" height="2560" viewBox="0 0 2560 2560" font-family="Noto Sans CJK SC"><rect width="2560" height="2560" fill="#fff"/>${rows.join('')}</svg>`
}

/** Pictures that only serve to make others. */
export const PAGE_LAYERS: Readonly<Record<string, () => string>> = {
  'paper_thumb.jpg': () => pageText(PAGE_TEXTS.paper),
  'proof_thumb.jpg': () => pageText(PAGE_TEXTS.proof),
}

/** A book's cover with its name down the right side. */
export function cover(name: string, author: string, colour: string): string {
  // Sets one character below the other, 1.15 sizes apart. Array.from splits by code point, so a
  // rare character outside the basic plane stays whole.
  const down = (text: string, x: number, y: number, size: number) =>
    Array.from(text, (c, i) => `<text x="${x}" y="${y + i * size * 1.15}" font-size="${size}">${c}</text>`).join('')
  // The name is centred at 323, the middle of its frame, which ends at 464. Six characters at size
  // 54 have their last baseline at about 422; a seventh would fall to 485, so longer names use 40,
  // which holds eight.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="420" height="600" viewBox="0 0 420 600"><rect width="420" height="600" fill="${colour}"/>
  <rect x="270" y="44" width="106" height="420" fill="#fbf8ef" stroke="#2b3440" stroke-width="2"/><rect x="277" y="51" width="92" height="406" fill="none" stroke="#2b3440"/>
  <g font-family="Noto Serif CJK SC" fill="#2b3440" text-anchor="middle">${down(name, 323, 112, name.length > 6 ? 40 : 54)}</g>
  <g font-family="Noto Serif CJK SC" fill="#fbf8ef" text-anchor="middle">${down(author, 70, 430, 22)}</g></svg>`
}

/**
 * The ending of a key is part of the contract: it tells whoever saves the picture which format to
 * use. The covers are spread in last, so one with the same key would replace an entry above.
 */
export const DRAWINGS: Readonly<Record<string, () => string>> = {
  'covered_bridge.jpg': coveredBridge,
  'woven_arch.png': wovenArch,
  'paper_samples.jpg': paperSamples,
  'radish_tray.jpg': radishTray,
  'mind_chapter.png': () => mindMap(mindTree(MIND_MAPS.chapter)),
  'mind_book.png': () => mindMap(mindTree(MIND_MAPS.book)),
  'cover_wen.jpg': () => cover('古文六篇', '桃花源记等', '#35506b'),
  'cover_bridge.jpg': () => cover('木拱桥图说', '廊桥编辑组', '#7a5b3f'),
  'cover_tea.jpg': () => cover('茶经选读', '陆羽', '#55714f'),
  ...COVER_DRAWINGS,
}

import { normalizeUnicode } from 'pdfjs-dist'

/** From U+2E80 on: what each sign of the supplementary radicals stands for. */
const CHARACTERS = Array.from(
  '⺀厂乛乚乙亻冂𠘨刀刂卜㔾小小兀尣尢𡯂巳幺彑彐忄心扌攵⺚旡日月歺母民氵氺灬爫爫丬牛犭王𤴔目示礻𥫗糹纟罓罒㓁冗𦉫羊𦍌𦍋耂肀聿肉𦥑艹艹艹虎衤覀西见角𧢲讠贝𧾷车辶辶辶邑钅長镸长门𨸏阝雨青韦页风飞食𩙿飠饣𩠐马骨鬼鱼鸟卤麦黄黾斉齐歯齿竜龙龜亀龟',
)

/** Text of a PDF for other places. Browsers print many characters as the radicals that look like them, which no search finds. */
export function copiedText(text: string): string {
  const normalized: string = normalizeUnicode(text)
  return normalized
    .replaceAll('\0', '')
    .replace(/[\u2E80-\u2EF3]/g, (sign) => CHARACTERS[sign.charCodeAt(0) - 0x2e80] ?? sign)
    .replace(/[\u2F00-\u2FD5]/g, (sign) => sign.normalize('NFKC'))
}

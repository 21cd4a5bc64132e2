import type { CloudParts } from '../cloud.ts'

/** A small site of other people's pages, with the habits that a guest page may have. */
export const SITE_PATH = '/site/'

interface SitePage {
  readonly title: string
  readonly body: string
}

const PAGES: Readonly<Record<string, SitePage>> = {
  bridge: {
    title: '守桥人的一天',
    body: `<p>天没亮，桥上先响的是扫帚。守桥人姓张，今年六十七，从父亲手里接过这座桥，扫了四十一年。</p>
      <p>“桥不怕人走，怕没人走。”他说。没人走的桥，瓦漏了也没人知道，等知道的时候，梁已经朽了。</p>
      <p>上午来的是卖豆腐的，下午来的是下棋的。雨天人最多，桥屋底下站满了躲雨的，谁也不急着走。</p>
      <p><a href="arch">接着读：拆一座桥，再搭回去</a>　<a href="tools" target="_blank">在新窗口打开：木匠的家什</a></p>
      <p><button onclick="window.open('tools')">看工具</button>　<a href="mailto:zhang@example.com">写信给作者</a></p>`,
  },
  arch: {
    title: '拆一座桥，再搭回去',
    body: `<p>水库要蓄水，桥得搬。木匠们把每根木头编了号，从桥屋拆到拱骨，一共拆了四十天。</p>
      <p>搭回去只用了三十一天。主墨师傅说，拆的时候手里记着，搭的时候就不用想了。</p><p><a href="bridge">回到上一篇</a></p>`,
  },
  tools: {
    title: '木匠的家什',
    body: `<p>墨斗、角尺、丈杆。丈杆是一根两丈长的竹竿，一座桥一根，桥成之日就搁在梁上，再不动它。</p>
      <p><a href="file:///etc/hostname" download>下载图纸</a></p>`,
  },
  recording: {
    title: '听桥：一段环境录音',
    body: `<p>这一页想用你的麦克风，看看你那边有没有下雨。</p>
      <p><button onclick="navigator.mediaDevices.getUserMedia({ audio: true })">打开麦克风</button></p>`,
  },
}

export function sitePage(path: string): SitePage | undefined {
  const name = path.startsWith(SITE_PATH) ? path.slice(SITE_PATH.length) : ''
  return Object.hasOwn(PAGES, name) ? PAGES[name] : undefined
}

export function summaryOf({ body }: SitePage): string {
  const text = body.replaceAll(/<[^>]*>/g, ' ')
  return text.replaceAll(/\s+/g, ' ').trim().slice(0, 120)
}

/** The page as the site serves it. */
export function siteHtml({ title, body }: SitePage): string {
  return `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><title>${title}</title>
<style>body{max-width:640px;margin:0 auto;padding:48px 32px;color:#2a2a28;font:17px/1.9 'Noto Serif CJK SC',serif}h1{font-size:27px}a{color:#2f5d8a}</style>
<h1>${title}</h1>${body}</html>`
}

const HOUR = 3_600_000

export function seedArticles({ articles }: CloudParts, userId: string, now: number): void {
  const add = (ago: number, article: object) => articles.add(userId, { updateTime: now - ago * HOUR, ...article })
  for (const [i, [name, page]] of Object.entries(PAGES).entries()) {
    add(2 + i * 30, {
      title: page.title,
      contentText: summaryOf(page),
      contentHtml: '',
      url: SITE_PATH + name,
      type: 1,
    })
  }
  add(50, {
    title: '摘自一篇访谈',
    contentText: '“最难的不是把它搭起来，是让后来的人还愿意修它。”',
    contentHtml: '<p>“最难的不是把它搭起来，是让后来的人<b>还愿意修它</b>。”</p><p>——主墨木匠，谈编木拱桥</p>',
    url: '',
    type: 4,
  })
}

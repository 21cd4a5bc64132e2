/** The maker's knowledge base about the product: a few answers, each under the words that find it. */
const ARTICLES: readonly (readonly [RegExp, string])[] = [
  [/同步|云端/, '同步：电脑和墨屏本登录同一账号后，笔记、日程、待办和书架会自动同步；离线时的修改在联网后上传。'],
  [/删除|回收站|恢复/, '回收站：删除的笔记先进入回收站，可以在那里恢复；清空回收站之后无法找回。'],
  [/加密|密码/, '加密笔记：设置阅读密码后可以给笔记加密。加密的笔记只能按名称搜索，外部工具读不到它的内容。'],
  [/书架|电子书|导入/, '书架：可以导入 TXT、PDF、EPUB、MOBI 和 AZW3 文件，导入后会同步到墨屏本。'],
]

export function searchKnowledge(question: string): string {
  const found = ARTICLES.filter(([words]) => words.test(question)).map(([, text]) => text)
  return `请根据以下产品资料回答“${question}”：\n${found.join('\n') || '（没有相关资料）'}`
}

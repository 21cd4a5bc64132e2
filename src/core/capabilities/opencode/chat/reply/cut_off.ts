/** For an answer that has reached the model's limit before its end. The program asks for the rest once. */
export const GO_ON_PROMPT =
  '上一条回答达到长度上限，写到一半中断了。请紧接着最后一个字继续写完：不要重复已经写过的内容，不要解释，也不要另起开头。如果还没有开始写正文，就直接给出简短的答案。'

/** The user reads this below what is still without its end. */
export const CUT_OFF_MARK = '\n\n（回答太长，到这里中断了。回复“继续”可以接着写。）'

import { existsSync } from 'node:fs'
import { LOG_ERR } from '../logging/core_log.ts'
import { existingProgram, findHelperProgram, runHelperProgram } from './helper_program.ts'

/**
 * Makes an EPUB of a MOBI or AZW3 book, beside it and under its name. Answers the path of the cover that was found in
 * the book; empty when there is none.
 */
export async function convertMobi2Epub(path: string, withCover = true, tool?: string): Promise<string> {
  if (!existsSync(path)) {
    LOG_ERR('[mobitool] Source file not found:', path)
    throw new Error(`Source file not found: ${path}`)
  }
  const program = tool ? existingProgram(tool) : findHelperProgram('mobitool')
  let cover = ''
  await runHelperProgram('mobitool', program, [...(withCover ? ['-c'] : []), '-e', path], {
    onOutput(text) {
      cover = /Saving cover to (.+)/i.exec(text)?.[1]?.trim() ?? cover
    },
  })
  return cover
}

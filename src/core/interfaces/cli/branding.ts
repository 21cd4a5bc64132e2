import { cliTerminalLog } from './terminal.ts'
import { STRIVO_CLI_VERSION } from './version.ts'

const PIGEON_LOGO = `\
                           ####
                         ### ####
                        ############
                       #########
                      ##########
                  ##############
             ##################
         #############  #######
      #############   ########
    #####         ###########
 ###########################
 ##       ################
             ############
                  ##   ##
                  ##   ##
               #####  #####`

const RESET = '\u001B[0m'
const BOLD = '\u001B[1m'
const BRIGHT_WHITE = '\u001B[97m'
const GREY = '\u001B[38;5;245m'

function renderCliWelcome({ color }: { readonly color: boolean }): string {
  const paint = (style: string, text: string) => (color ? `${style}${text}${RESET}` : text)
  return [
    '',
    paint(BRIGHT_WHITE, PIGEON_LOGO),
    '',
    `  ${paint(BOLD, `STRIVO CLI v${STRIVO_CLI_VERSION}`)}`,
    '  墨笺笔记 Core 命令行服务',
    '  欢迎使用 Strivo，让笔记、日程与书籍保持连接。',
    `  ${paint(GREY, 'strivo-cli --help 查看命令  ·  strivo-cli --stop 停止服务')}`,
    '',
  ].join('\n')
}

/** In colour on a terminal that wants it; an empty `NO_COLOR` counts too. */
export function printCliWelcome(): void {
  const { NO_COLOR, TERM } = process.env
  cliTerminalLog(renderCliWelcome({ color: process.stdout.isTTY && NO_COLOR === undefined && TERM !== 'dumb' }))
}

import coreStyle from 'hugerte/skins/ui/oxide/content.min.css?inline'
import kaiRegular from 'lxgw-wenkai-webfont/lxgwwenkai-regular.css?inline'
import kaiBold from 'lxgw-wenkai-webfont/lxgwwenkai-bold.css?inline'
import invisibleCharacters from './invisible_characters.css?inline'
import 'hugerte/skins/ui/oxide/skin.min.css'
import './frame.css'
import './menus.css'
import tokens from '../../shared/theme/tokens.css?inline'
import noteStyle from './content.css?inline'

/** For a host that brings a font of its own. */
export const styleWithoutFonts = [coreStyle, tokens, noteStyle].join('\n')

/** Everything that the editor's frame needs to look like the page around it. */
export const contentStyle = [kaiRegular, kaiBold, invisibleCharacters, styleWithoutFonts].join('\n')

import { STORED_CLASS } from '../../../base/stored_html.ts'

/** What survives when note HTML is loaded and saved; in the syntax of the editor core, but for `valid_attrs`. */
export interface EditorSchema {
  readonly valid_elements: string
  readonly valid_children: string
  readonly valid_classes: string
  readonly valid_styles: Readonly<Record<string, string>>
  /** Attributes allowed besides those of `valid_elements`; "*" stands for every element. */
  readonly valid_attrs: Readonly<Record<string, string>>
}

const { TASK_LIST, TASK_ITEM, DONE, MANUAL_START } = STORED_CLASS

const EVERY_ELEMENT =
  'data-temp,data-id,class,style,src,data-level,data-mce-style,id,data-mce-type,width,height,start,data-mce-src,' +
  'data-mce-selected,data-mce-start,data-mce-jmq-id,data-mce-id,data-mce-bogus,data-rep-id'

const SHARED_ATTRS = {
  samp: 'contenteditable',
  hr: 'contenteditable',
  li: 'data-thing-id',
  span: 'data-ocr-id',
  ol: 'data-group-id',
}

const SHARED_STYLES = {
  span: 'color,text-decoration,background-color,text-align',
  li: 'pointer-events,list-style-type,text-align',
  ul: 'list-style-type',
  ol: 'list-style-type',
  table: 'border-collapse,width,height,border-color,border-width,background-color',
  td: 'width,height,text-align',
  th: 'width,height,text-align',
}

const HEADING_STYLES = 'text-align,padding-left,margin-left,text-indent'

export const richEditorSchema: EditorSchema = {
  valid_elements:
    'a[contenteditable=false|href],p/div,p[style],span[style],em/i,samp[contenteditable=false],strong/b,' +
    'ul[class|style],ol[start|class|style],li[style|class],' +
    'img[src|width|height|style|mce-drop-marker|data-base-id],u,h1[style],h2[style],h3/h4,h3/h5,h3/h6,h3[style],br,' +
    's/del,strike,hr[contenteditable=false],caption,table[border|style],tbody,tr,td[style],th[style],picture[style]',
  valid_children:
    '-em[img],-span[img],-h1[a|img],-h2[a|img],-h3[a|img],-li[h1|h2|h3|img|hr|p|strike],-ul[p|img|ul],-body[span|img|br]',
  valid_classes: [TASK_LIST, TASK_ITEM, DONE, MANUAL_START].join(','),
  valid_attrs: {
    ...SHARED_ATTRS,
    '*': `${EVERY_ELEMENT},data-custom-start,data-lw`,
    a: 'href,contenteditable',
    img: 'data-base-id,mce-drop-marker,data-crop',
  },
  valid_styles: {
    ...SHARED_STYLES,
    p: 'text-align,padding-left,margin-left,text-indent,--quote-level',
    img: 'margin-left,margin-right,width,height',
    picture: '--jmq-inline-ratio',
    h1: HEADING_STYLES,
    h2: HEADING_STYLES,
    h3: HEADING_STYLES,
  },
}

export const pageTextEditorSchema: EditorSchema = {
  valid_elements:
    'a[href],p/div,p[style],span[style],em/i,samp[contenteditable=false],strong/b,ul[class|style],' +
    'ol[start|class|style],li[style|class],img[src|width|height|style],u,h1,h2,h3/h4,h3/h5,h3/h6,h3,br,s/del,strike,' +
    'hr[contenteditable=false],caption,table[border|style],tbody,tr,td[style],th[style]',
  valid_children:
    '-em[img],-span[img],-h1[a|img],-h2[a|img],-h3[a|img],-li[h1|h2|h3|img|hr|p|strike],-ul[p|img|ol],-ol[p|img|ul],' +
    '-body[span|img|br]',
  valid_classes: [TASK_LIST, TASK_ITEM, DONE].join(','),
  valid_attrs: {
    ...SHARED_ATTRS,
    '*': EVERY_ELEMENT,
    a: 'href',
    img: 'data-data,data-modal-type,data-title,data-type',
  },
  valid_styles: {
    ...SHARED_STYLES,
    p: 'text-align,padding-left',
    img: 'margin-left,margin-right',
  },
}

import type { CentreSubscription, IpcEnvelope } from '../../ipc/envelope.ts'

/** Between the message centre of the main process, its clients and the core's pipe. */
export interface MessageCentreEvents {
  CENTRE_MSG_SUBSCRIBE: [subscription: CentreSubscription]
  CENTRE_MSG_REQUEST_CLIENT: [envelope: IpcEnvelope]
  /** an envelope's JSON text on its way to the core */
  CENTRE_MSG_REQUEST: [text: string]
  /** an envelope, mostly as JSON text, that came from the core */
  CENTRE_MSG_DISTRIBUTE: [message: unknown]
  CENTRE_MSG_DISTRIBUTE_M: [envelope: IpcEnvelope]
}

/** In the main process: the core's life cycle and the login. */
export interface ProgramEvents {
  server_ready: [data?: unknown]
  server_port_error: [data?: unknown]
  'token-outdate': [data?: unknown]
  /** What the core wants drawn, and the end of the program when it asks for it. */
  print_to_pdf: [request?: unknown]
  print_to_image: [job?: unknown]
  image_canvas: [job?: unknown]
  draw_pages: [order?: unknown]
  mind_canvas: [job: unknown]
  'quit-app': [data?: unknown]
  'core-ended': []
  'core-failed': [reason?: 'data-in-use' | 'start']
  'signed-out': []
  'quit-refused': []
}

/** In the core. */
export interface CloudEvents {
  /** A call got no answer, or none from the cloud itself. Uploads of notes do not tell: one may fail for ever. */
  'cloud-unreachable': []
  'cloud-answered': []
}

/** The same on every computer; notebooks are told them when they look for one. */
export const MirrorPorts = {
  /** UDP: requests come here, and everything that the computer says goes out from here. */
  FIND_PORT: 40001,
  /** Only announced; nothing listens on it. */
  TOUCH_PORT: 41001,
  /** UDP: the same as `FIND_PORT`; on the notebook it takes touches and the kickout. */
  CMD_PORT: 42001,
  DATA_PORT_TCP: 43001,
  /** Frames over USB, which adb brings to this computer. */
  ADB_PORT_TCP: 43002,
  AUDIO_PORT_TCP: 43003,
  /** The highest form of the frame stream that is read here. */
  SERVER_VERSION: 2,
} as const

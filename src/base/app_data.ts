/**
 * The system's folder for application data, where no `APPDATA` names another. Free of Node's modules, because the
 * endpoint table looks for its marker there and pages load that table too.
 */
export function systemAppData(
  env: Readonly<Record<string, string | undefined>>,
  platform: string,
  home: string,
): string {
  if (platform === 'darwin') return `${home}/Library/Application Support`
  if (platform === 'win32') return `${home}\\AppData\\Roaming`
  const config = env.XDG_CONFIG_HOME
  return config?.startsWith('/') ? config : `${home}/.config`
}

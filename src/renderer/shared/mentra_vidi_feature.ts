/** Whether the assistant is on. Asked anew each time: the personal centre can switch it while this page is open. */
export function isMentraVidiEnabled(): boolean {
  const bridge = 'main' in globalThis ? main : 'personalBridge' in globalThis ? personalBridge : undefined
  return bridge?.getMentraVidiFeatureConfigSync().enabled ?? !shell.isMentraDistributionBlocked
}

import type { MentraVidiFeatureConfig } from '../../base/page_records.ts'

/** Whether the assistant is on now: the personal centre can switch it while this page is open. */
export function isMentraVidiEnabled(): boolean {
  return switchBridge()?.getMentraVidiFeatureConfigSync().enabled ?? !shell.isMentraDistributionBlocked
}

export const isMentraVidiUnsupportedBuild = (): boolean => shell.isMentraDistributionBlocked

export async function loadMentraVidiFeatureConfig(): Promise<MentraVidiFeatureConfig> {
  return (await switchBridge()?.getMentraVidiFeatureConfig()) ?? { enabled: isMentraVidiEnabled() }
}

/** Answers what is stored now. */
export async function updateMentraVidiFeatureConfig(
  patch: Partial<MentraVidiFeatureConfig>,
): Promise<MentraVidiFeatureConfig> {
  const bridge = switchBridge()
  if (!bridge) throw new Error('溪溪Tessary配置接口不可用')
  return bridge.saveMentraVidiFeatureConfig(patch)
}

const switchBridge = () => ('main' in globalThis ? main : 'personalBridge' in globalThis ? personalBridge : undefined)

import { readonly, ref } from 'vue'

const scheme = matchMedia('(prefers-color-scheme: dark)')
const isDark = ref(scheme.matches)
scheme.addEventListener('change', () => (isDark.value = scheme.matches))

/** The theme engine darkens the page. */
export const isNight = readonly(isDark)

const STRIVO_CHROME_EXTENSION_ID = 'strivo-chrome-extension-dev'
const STRIVO_CHROME_NATIVE_HOST_NAME = 'com.strivo.browser_host'

export const getDefaultStrivoChromeExtensionStatus = () => ({
  extensionId: STRIVO_CHROME_EXTENSION_ID,
  nativeHostName: STRIVO_CHROME_NATIVE_HOST_NAME,
  chromeRunning: false,
  extensionInstalled: false,
  nativeHostInstalled: false,
})

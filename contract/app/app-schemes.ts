/** The address schemes under which the installed shells serve the web bundle. */
export const DESKTOP_APP_SCHEME = 'vexla-app';
export const IPHONE_APP_SCHEME = 'vexla-ios';

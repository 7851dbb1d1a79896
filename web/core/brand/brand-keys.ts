// Apart from the painting, which pages take over from the head script.

export const BRAND_COLOUR_KEY = 'vexla-brand-color';
export const LOGO_KEY = 'vexla-logo-url';

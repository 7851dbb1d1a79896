/** The windows in which a page's landing section has a home above it. */
export const phoneWidth = matchMedia('(max-width: 720px)');

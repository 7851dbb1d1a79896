/** One invoice is IE-778 on paper and “ie 778” in the supplier's message. */
export const LOOSE_SIGNS = [' ', '-', '/', '.'];

export const bareNumber = (number = ''): string => number.replaceAll(/[\s./-]+/g, '').toLowerCase();

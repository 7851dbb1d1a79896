/** What would load something or run something. A backslash could spell any of these in escapes. */
const ACTIVE_STYLE = /url\s*\(|image-set|expression\s*\(|behavior|@import|javascript:|-moz-binding|\\/i;
const ESCAPES_ITS_BOX = /^\s*position\s*:\s*(?!relative|static)\w/i;

const BACKGROUND_PICTURE = /url\s*\((?:"[^"]*"|'[^']*'|[^()"']*)\)/gi;
const COMMENT = /\/\*[^]*?(\*\/|$)/g;

/** A background's colour stays without its picture, or white letters would stand on white. */
function withoutPicture(declaration: string): string {
  if (!/^\s*background\s*:/i.test(declaration)) return declaration;
  const rest = declaration.replaceAll(BACKGROUND_PICTURE, ' ');
  return /:\s*$/.test(rest) ? '' : rest;
}

/** The declarations of a `style` attribute that only dress their element. */
export function safeDeclarations(style: string): string[] {
  // A comment may stand between any two words, and would hide what they say.
  const bare = style.replaceAll(COMMENT, ' ');
  const pieces = bare.split(';').map(withoutPicture);
  return pieces.filter((piece) => piece.trim() && !ACTIVE_STYLE.test(piece) && !ESCAPES_ITS_BOX.test(piece));
}

export const INLINE_PICTURE = /^data:image\/(png|jpe?g|gif|webp|bmp);base64,[a-z\d+/=\s]*$/i;
export const FOLLOWABLE_LINK = /^\s*(https?:\/\/|mailto:|tel:)/i;

export const LETTER_TAGS = (
  'a abbr b big blockquote br caption center cite code col colgroup dd del div dl dt em font h1 h2 h3 h4 h5 h6 hr i ' +
  'img ins li mark ol p pre q s small span strike strong sub sup table tbody td tfoot th thead tr tt u ul'
).split(' ');

const LAYOUT_ATTRIBUTES =
  'align alt border cellpadding cellspacing colspan dir face height rowspan size start title valign width'.split(' ');

export const LETTER_ATTRIBUTES = [...LAYOUT_ATTRIBUTES, 'bgcolor', 'class', 'color', 'href', 'src', 'style', 'type'];

import { useMemo } from 'preact/hooks';
import { sanitizeRichTextHtml } from '#core/outside-text/sanitise.ts';

interface SafeHtmlProps {
  html: string;
  /** `sanitizeArticleHtml` for texts with headings, lists and links. */
  sanitise?: (html: string) => string;
  id?: string;
  class?: string;
}

/** The one place where stored text becomes markup. */
export function SafeHtml({ html, sanitise = sanitizeRichTextHtml, ...attributes }: SafeHtmlProps) {
  const clean = useMemo(() => sanitise(html), [html, sanitise]);
  // oxlint-disable-next-line react/no-danger -- sanitised just above
  return <div {...attributes} dangerouslySetInnerHTML={{ __html: clean }} />;
}

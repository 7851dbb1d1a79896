import { sanitizeArticleHtml } from '#core/outside-text/sanitise-article.ts';
import type { Binding } from '../field.ts';
import { RichTextField, type RichTextProps } from './rich-text-field.tsx';
import { richTextTools } from './rich-text-tools.ts';

/** A longer text with headings, lists and links. Show it with `SafeHtml` and `sanitizeArticleHtml`. */
export function ArticleField(props: RichTextProps & Binding<string>) {
  const tools = richTextTools('underline', 'heading', 'bullets', 'numbers', 'link');
  return <RichTextField sanitise={sanitizeArticleHtml} tools={tools} {...props} />;
}

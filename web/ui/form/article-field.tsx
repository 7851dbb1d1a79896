/*
 * Sets up the shared rich text editor for longer texts: it supplies the extra toolbar commands and
 * the sanitiser, and asks for an address when the link tool needs one.
 */
import { Heading, Link, List, ListOrdered, Underline } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { sanitizeArticleHtml } from '#core/sanitise-article.ts';
import { vxPrompt } from '../overlay/questions.tsx';
import type { Binding } from './field.ts';
import { RichTextField, type RichTextProps, type RichTextTool } from './rich-text-field.tsx';

async function askForLink(): Promise<string | null> {
  const address = (await vxPrompt(lang('Link address', 'Anwani ya kiungo'), 'https://'))?.trim();
  return address && /^(https?:\/\/|mailto:|tel:)\S/i.test(address) ? address : null;
}

/** A longer text with headings, lists and links. Show it with `SafeHtml` and `sanitizeArticleHtml`. */
export function ArticleField(props: RichTextProps & Binding<string>) {
  const tools: RichTextTool[] = [
    { icon: Underline, label: lang('Underline', 'Pigia mstari'), command: 'underline' },
    { icon: Heading, label: lang('Heading', 'Kichwa'), command: 'formatBlock', argument: 'h3' },
    { icon: List, label: lang('Bulleted list', 'Orodha ya vitone'), command: 'insertUnorderedList' },
    { icon: ListOrdered, label: lang('Numbered list', 'Orodha ya namba'), command: 'insertOrderedList' },
    { icon: Link, label: lang('Link', 'Kiungo'), command: 'createLink', argument: askForLink },
  ];
  // The caller's props are spread last, so a `tools` or `sanitise` among them would replace these.
  return <RichTextField sanitise={sanitizeArticleHtml} tools={tools} {...props} />;
}

/*
 * Builds the toolbar entries that a rich text field can show besides its own, picked by name and
 * returned in the order asked for. An entry only describes an editing command, which the field
 * runs on the selection.
 */
import { Heading, Link, List, ListOrdered, Underline } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { typedLink } from '#core/outside-text/safe-url.ts';
import { isMailLink } from '#core/outside-text/sanitise.ts';
import { toast } from '../../feedback/toast.tsx';
import { vxPrompt } from '../../overlay/questions.tsx';
import type { RichTextTool } from './rich-text-field.tsx';

async function askForLink(): Promise<string | null> {
  const question = lang('Link address (https://…)', 'Anwani ya kiungo (https://…)');
  const address = typedLink(await vxPrompt(question, 'https://'));
  if (!address) return null;
  if (isMailLink(address)) return address;
  toast(lang('Use an https or mailto link', 'Tumia kiungo cha https au mailto'), 'error');
  return null;
}

/**
 * Functions rather than finished objects, so that `lang` words the label when the tools are asked
 * for, not when the module loads.
 */
const TOOLS = {
  underline: (): RichTextTool => ({
    icon: Underline,
    label: lang('Underline', 'Pigia mstari'),
    command: 'underline',
  }),
  heading: (): RichTextTool => ({
    icon: Heading,
    label: lang('Heading', 'Kichwa'),
    command: 'formatBlock',
    argument: 'h3',
  }),
  bullets: (): RichTextTool => ({
    icon: List,
    label: lang('Bulleted list', 'Orodha ya vitone'),
    command: 'insertUnorderedList',
  }),
  numbers: (): RichTextTool => ({
    icon: ListOrdered,
    label: lang('Numbered list', 'Orodha ya namba'),
    command: 'insertOrderedList',
  }),
  // The question is handed over uncalled: the field holds the selection, awaits the answer and
  // selects again. On null it runs no command.
  link: (): RichTextTool => ({
    icon: Link,
    label: lang('Link', 'Kiungo'),
    command: 'createLink',
    argument: askForLink,
  }),
};

/** The box's sanitiser must keep what its tools make. */
export const richTextTools = (...names: (keyof typeof TOOLS)[]) => names.map((name) => TOOLS[name]());

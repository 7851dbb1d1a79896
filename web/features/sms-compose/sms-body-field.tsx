/*
 * Renders the message box of an SMS with a running count of characters and parts, and on request a
 * menu that puts shortcodes into the text. The menu and the box share one ref, through which a
 * chosen code finds its place.
 */
import { Braces } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import { smsMeter } from '#contract/sms-credits/sms-meter.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Menu } from '#ui/actions/menu.tsx';
import type { Field } from '#ui/form/field.ts';
import { insertAtCaret } from '#ui/form/insert-at-caret.ts';
import { TextAreaField } from '#ui/form/text-field.tsx';

/**
 * Built anew on each call, so that the labels follow a change of language.
 */
const smsShortcodes = () => [
  { label: lang('First name', 'Jina la kwanza'), code: '{first_name}' },
  { label: lang('Full name', 'Jina kamili'), code: '{name}' },
  { label: lang('Their company', 'Kampuni yake'), code: '{company_name}' },
  { label: lang('Their phone', 'Simu yake'), code: '{phone}' },
];

/**
 * Counts the text as typed, with shortcodes unfilled: `{name}` counts as 6 characters, whatever
 * the person's name. The cost of a campaign is counted on the filled text, so its parts can differ
 * from these.
 */
function meterText(text: string): string {
  const { len, parts } = smsMeter(text.trim());
  return lang(`${counted(len, 'character')} · ${parts} SMS each`, `Herufi ${len} · SMS ${parts} kila mmoja`);
}

/** An SMS text with its length. A campaign's also offers the shortcodes that are filled for each person. */
export function SmsBodyField({ field, shortcodes }: { field: Field<string>; shortcodes?: boolean }) {
  const box = useRef<HTMLTextAreaElement>(null);

  const actions = smsShortcodes().map(({ label, code }) => ({
    label: `${label} ${code}`,
    // The box is read when the item is chosen, as the ref is still null during the first render.
    run: () => insertAtCaret(box.current, code),
  }));
  return (
    <TextAreaField
      field={field}
      inputRef={box}
      label={lang('Message', 'Ujumbe')}
      rows={4}
      hint={meterText(field.value)}
      labelAction={
        shortcodes && (
          <Menu size="small" variant="ghost" icon={Braces} label={lang('Shortcodes', 'Misimbo')} actions={actions} />
        )
      }
    />
  );
}

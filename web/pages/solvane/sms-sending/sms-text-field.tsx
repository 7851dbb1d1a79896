/*
 * Joins a message box, its length counter and a row of variable chips into one controlled field.
 * The text lives with the caller: the box reports edits through onChange, and the counter is
 * worked out anew from the value at each render.
 */
import { useRef } from 'preact/hooks';
import { smsMeter } from '#contract/sms-credits/sms-meter.ts';
import { SMS_VARS } from '#contract/solvane/sms-job.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { VariableChips } from '#features/sms-compose/variable-chips.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { Stack } from '#ui/screen/layout.tsx';

/** A message with its length, its SMS parts, and the variables that the server fills in. */
export function SmsTextField({ value, onChange }: { value: string; onChange: (text: string) => void }) {
  // The same element is handed to the chips, so that they can work on the box the user is typing
  // in.
  const box = useRef<HTMLTextAreaElement>(null);
  // An empty message counts as 0 parts without asking the meter. The length shown beside it is in
  // UTF-16 units, so an emoji such as 😀 adds 2. Both are measured on the raw text, before
  // variables are filled in.
  const parts = value ? smsMeter(value).parts : 0;
  return (
    <Stack gap="tight" class="is-wide">
      <TextAreaField
        label={lang('Message', 'Ujumbe')}
        value={value}
        onChange={onChange}
        inputRef={box}
        rows={4}
        hint={dotted(String(value.length), lang(counted(parts, 'segment'), `sehemu ${parts}`))}
        required
      />
      <VariableChips
        box={box}
        variables={Object.entries(SMS_VARS).map(([key, [english, swahili]]) => ({
          key,
          label: lang(english, swahili),
        }))}
      />
    </Stack>
  );
}

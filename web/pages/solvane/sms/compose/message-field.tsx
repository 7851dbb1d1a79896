/*
 * Joins a text area, a live counter and the variable chips into one controlled field. The text
 * stays with the parent: typing and the folding button both report through onChange, and the
 * counter is worked out afresh from the value at each render.
 */
import { useRef } from 'preact/hooks';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { VariableChips } from '#features/sms-compose/variable-chips.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { overview } from '../bulk-data.ts';
import { BULK_WORDS } from '../words.ts';
import { segments, toGsm } from './message-rules.ts';

/**
 * Custom fields join the three fixed ones once the overview has loaded. Underscores become spaces
 * in the label alone, so house_no reads "house no" while its key stays as it is.
 */
const variables = () => [
  { key: 'jina', label: lang('Full name', 'Jina kamili') },
  { key: 'jina_kwanza', label: lang('First name', 'Jina la kwanza') },
  { key: 'simu', label: lang('Phone', 'Simu') },
  ...(overview.data?.fieldKeys ?? []).map((key) => ({ key, label: key.replaceAll('_', ' ') })),
];

interface MessageFieldProps {
  value: string;
  onChange: (text: string) => void;
  maxLength?: number;
  required?: boolean;
}

/** A message box with its variables and its count of characters and parts. */
export function MessageField(props: MessageFieldProps) {
  // Shared by the text area and the chips, so that the chips can reach the box.
  const box = useRef<HTMLTextAreaElement>(null);
  const { enc, chars, parts, per } = segments(props.value);
  // For 200 plain letters the pieces are 200 characters, 2 SMS / recipient, GSM-7 and 153 per
  // part.
  const counter = dotted(
    lang(`${chars} characters`, `herufi ${chars}`),
    `${parts} SMS${parts > 0 ? ` / ${lang('recipient', 'mpokeaji')}` : ''}`,
    enc,
    parts > 1 && lang('per part ', 'kila sehemu herufi ') + per,
  );
  // Characters with no plain form are dropped by toGsm, not replaced.
  const fold = (
    <Button variant="link" onClick={() => props.onChange(toGsm(props.value))}>
      {lang('Remove them', 'Ziondoe')}
    </Button>
  );
  return (
    <Stack gap="tight" class="is-wide">
      <TextAreaField {...props} label={BULK_WORDS.message()} inputRef={box} rows={5} hint={counter} />
      {enc === 'UCS-2' && (
        <Notice tone="warning" actions={fold}>
          {lang('Emoji/special characters: 1 SMS = 70 chars.', 'Emoji/herufi maalum: SMS 1 = herufi 70 tu.')}
        </Notice>
      )}
      <VariableChips box={box} variables={variables()} />
    </Stack>
  );
}

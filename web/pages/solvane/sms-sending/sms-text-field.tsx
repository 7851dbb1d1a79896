import { useRef } from 'preact/hooks';
import { smsMeter } from '#contract/sms-meter.ts';
import { SMS_VARS } from '#contract/solvane/sms-job.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/button.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { Row, Stack } from '#ui/layout.tsx';
import { Text } from '#ui/text.tsx';

function insertAtCaret(box: HTMLTextAreaElement | null, text: string): void {
  if (!box) return;
  box.focus();
  box.setRangeText(text, box.selectionStart, box.selectionEnd, 'end');
  box.dispatchEvent(new Event('input', { bubbles: true }));
}

/** A message with its length, its SMS parts, and the variables that the server fills in. */
export function SmsTextField({ value, onChange }: { value: string; onChange: (text: string) => void }) {
  const box = useRef<HTMLTextAreaElement>(null);
  const { parts } = smsMeter(value);
  return (
    <Stack gap="tight" class="is-wide">
      <TextAreaField
        label={lang('Message', 'Ujumbe')}
        value={value}
        onChange={onChange}
        inputRef={box}
        rows={4}
        hint={dotted(String(value.length), lang(counted(parts, 'segment'), `${parts} sehemu`))}
        required
      />
      <Row id="smsVarChips" gap="tight">
        <Text size="small" tone="neutral">
          {lang('Variables:', 'Vigezo:')}
        </Text>
        {Object.entries(SMS_VARS).map(([key, [english, swahili]]) => (
          <Button
            key={key}
            variant="ghost"
            size="small"
            title={`{${key}}`}
            onClick={() => insertAtCaret(box.current, `{${key}}`)}
          >
            {lang(english, swahili)}
          </Button>
        ))}
      </Row>
    </Stack>
  );
}

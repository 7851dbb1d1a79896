/*
 * Draws the email box and asks the server about the address when the person leaves it. The last
 * address left is remembered with its answer, and messages show only while the box still holds
 * that address.
 */
import { useSignal } from '@preact/signals';
import { isEmailAddress } from '#contract/email-address.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Field } from '#ui/form/field.ts';
import { TextField } from '#ui/form/text-field.tsx';
import { deadEmailText, receivesMail } from './kyc-values.ts';

const LONGEST_EMAIL = 200;

/**
 * A blank box is no problem, since the email is optional. The length is measured after trimming.
 */
function emailProblem(text: string): string | undefined {
  const email = text.trim();
  if (!email || (isEmailAddress(email) && email.length <= LONGEST_EMAIL)) return undefined;
  return lang('Please enter a valid email address.', 'Tafadhali weka barua pepe halali.');
}

/** Says whether the address receives mail as soon as it is left. */
export function EmailField({ field }: { field: Field<string> }) {
  // An undefined answer means not yet known, or that nobody could say; only false raises the
  // error.
  const checked = useSignal<{ email: string; receives?: boolean | undefined }>({ email: '' });
  const isChecked = Boolean(field.value) && checked.value.email === field.value;
  const { receives } = checked.value;

  async function check() {
    const email = field.value.trim().toLowerCase();
    // The box is tidied first, so that its text equals the remembered address.
    if (email !== field.value) field.value = email;
    if (email === checked.value.email) return;
    // Remembered before the wait, so a format problem shows at once and a later address can
    // displace this one.
    checked.value = { email };
    const answer = email && !emailProblem(email) ? await receivesMail(email) : undefined;
    // Another address may have been left since.
    if (checked.value.email === email) checked.value = { email, receives: answer };
  }

  return (
    <TextField
      label={WORDS.email()}
      type="email"
      problem={emailProblem}
      showProblem={isChecked}
      error={isChecked && receives === false && deadEmailText()}
      hint={
        isChecked && receives
          ? lang('Email looks valid.', 'Barua pepe inaonekana sahihi.')
          : lang(
              'If provided, must be a real address that can receive mail.',
              'Ikiwekwa, iwe barua pepe halisi inayoweza kupokea ujumbe.',
            )
      }
      field={field}
      onBlur={() => void check()}
    />
  );
}

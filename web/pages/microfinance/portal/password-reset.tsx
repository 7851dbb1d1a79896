/*
 * Replaces a forgotten borrower password through two dialogs, one after the other. The first asks
 * the server to send a code to a phone number and resolves to that number. The second sends the
 * number, the code and the new password, and passes the login result on to `applyLoginResult`.
 * Both requests carry the lender from `lenderChoice()`, read when the form is submitted.
 */
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { askOnce } from '#core/saves/save.ts';
import { borrowerData, reasonOr } from '#features/microfinance/borrower/borrower-data.ts';
import { shortPasswordProblem } from '#features/microfinance/borrower/password-rule.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { applyLoginResult, lenderChoice } from './borrower-session.ts';

/**
 * A function, so the words are looked up when a reset fails and not once when the module loads.
 */
const resetFailed = () => lang('Reset failed', 'Imeshindikana');

function askForCode(typedPhone: string): Promise<string | undefined> {
  const sendFailed = lang('Failed to send code', 'Imeshindikana kutuma msimbo');
  return openFormDialog({
    title: lang('Reset your password', 'Weka upya nenosiri'),
    size: 'small',
    submitLabel: lang('Send code', 'Tuma msimbo'),
    initial: { phone: typedPhone },
    async submit(values) {
      // The trimmed number is both what is sent and what the second dialog later receives, so the
      // code and the reset refer to the same text.
      const [lender, phone] = [lenderChoice(), values.phone.trim()];
      // Either identifier is enough. With neither, the message is returned in place of a result
      // and no request is made.
      if (!lender.tenantAlias && !lender.tenantId)
        return lang(
          'Open your MFI link to reset your password.',
          'Fungua kiungo cha taasisi yako ili kuweka upya nenosiri.',
        );
      // A corrected number gets a code of its own, whatever became of the first.
      const body = { phone, ...lender };
      const sent = await askOnce(() => borrowerData.call('POST /mf/client-portal/forgot-password', { body }));
      // Swaps the server's reply for the phone number, which becomes the value that
      // `openForgotPassword` waits for.
      return mapResult(sent, () => phone);
    },
    success: lang(
      'If the number is registered, a code has been sent via SMS.',
      'Iwapo namba imeandikishwa, msimbo umetumwa kwa SMS.',
    ),
    failure: {
      ...reasonOr(sendFailed),
      // The lender's credits are no business of the borrower's.
      codes: { out_of_sms_credits: sendFailed },
    },
    body: ({ fields }) => (
      <TextField
        id="forgot-phone"
        label={WORDS.phone()}
        type="tel"
        required={lang('Please enter your phone number', 'Tafadhali andika namba yako ya simu')}
        field={fields.phone}
      />
    ),
  });
}

function completeReset(phone: string) {
  // Without a lender in the address, the one of the last sign-in on this device was asked.
  const wrongLenderHint =
    !lenderChoice().tenantAlias &&
    lang(
      "No SMS? Open your own lender's link and ask for the code there.",
      'Hujapata SMS? Fungua kiungo cha taasisi yako na uombe msimbo hapo.',
    );
  return openFormDialog({
    title: lang('Choose a new password', 'Chagua nenosiri jipya'),
    description: phone,
    size: 'small',
    submitLabel: lang('Set password', 'Weka nenosiri'),
    initial: { otp: '', newPassword: '' },
    // The code is trimmed before the test, as it is again in `submit`: " 123456 " passes and is
    // sent as "123456", while "12345" is refused. The rule for short passwords also words the
    // server's `password_too_short`, by being asked about an empty password.
    validate: ({ otp, newPassword }) => ({
      otp: !/^\d{6}$/.test(otp.trim()) && lang('Enter the 6-digit code', 'Andika msimbo wa tarakimu 6'),
      newPassword: shortPasswordProblem(newPassword),
    }),
    async submit({ otp, newPassword }) {
      const result = await borrowerData.call('POST /mf/client-portal/reset-password', {
        body: { phone, otp: otp.trim(), newPassword, ...lenderChoice() },
      });
      // A reset without a token cannot sign the borrower in, so an ok reply that lacks one is
      // turned into the failure text.
      return result.ok && !result.data.token ? resetFailed() : result;
    },
    success: lang('Password reset successful.', 'Nenosiri limewekwa upya kwa mafanikio.'),
    onSaved: applyLoginResult,
    failure: {
      ...reasonOr(resetFailed()),
      codes: {
        invalid_otp: lang('Wrong code. Try again.', 'Msimbo si sahihi. Jaribu tena.'),
        otp_expired: lang('Code expired. Request a new one.', 'Msimbo umeisha muda. Omba mwingine.'),
        too_many_attempts: lang('Too many tries. Request a new code.', 'Majaribio mengi. Omba msimbo mpya.'),
        password_too_short: shortPasswordProblem('') || undefined,
      },
    },
    body: ({ fields }) => (
      <>
        <TextField
          id="forgot-otp"
          label={lang('Code from the SMS', 'Msimbo wa SMS')}
          hint={wrongLenderHint}
          inputMode="numeric"
          autoComplete="one-time-code"
          field={fields.otp}
          required
        />
        <PasswordField
          id="forgot-new"
          label={lang('New password', 'Nenosiri jipya')}
          field={fields.newPassword}
          required
        />
      </>
    ),
  });
}

/**
 * The order matters, as the second dialog needs the number that the first one sent the code to. If
 * the first ends without a number, nothing more opens.
 */
export async function openForgotPassword(typedPhone: string): Promise<void> {
  const phone = await askForCode(typedPhone);
  if (phone) await completeReset(phone);
}

/*
 * Lets a signed-in person replace their own password and then offers to end their other sessions.
 * The form starts from BLANK, runs passwordErrors over the three fields, and passes the values to
 * changePassword, which yields either the successful result or a text to show. After a success the
 * fields are emptied before the question about other sessions comes up.
 */
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Form } from '#ui/form/form.tsx';
import { PasswordField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { refusedOrRetry } from '../frame/network-wording.ts';
import { shortPasswordError } from '../team/member-requests.ts';
import { revokeAllSessions } from './sessions.tsx';

/**
 * Serves as the starting values, the reset value and, through typeof, the type of what the two
 * functions below receive.
 */
const BLANK = { currentPassword: '', newPassword: '', confirmation: '' };

function passwordErrors({ currentPassword, newPassword, confirmation }: typeof BLANK) {
  // An entry is false when its field passes. With all three fields empty, the first two report an
  // error but the confirmation does not, because '' equals ''.
  return {
    currentPassword:
      !currentPassword && lang('Please enter your current password.', 'Tafadhali weka nenosiri lako la sasa.'),
    newPassword: newPassword
      ? shortPasswordError(newPassword)
      : lang('Please enter a new password.', 'Tafadhali weka nenosiri jipya.'),
    confirmation: confirmation !== newPassword && lang('New passwords do not match.', 'Manenosiri mapya hayalingani.'),
  };
}

async function changePassword({ currentPassword, newPassword }: typeof BLANK) {
  // The confirmation stays in the browser; the request carries just the current and the new
  // password.
  const result = await companyData.call('POST /auth/change-password', { body: { currentPassword, newPassword } });
  const refused = lang(
    'Failed to change password. Check your current password.',
    'Imeshindwa kubadilisha nenosiri. Hakiki nenosiri lako la sasa.',
  );
  return result.ok ? result : failureText(result, refusedOrRetry(refused));
}

export function ChangePasswordCard() {
  const form = useForm({
    initial: BLANK,
    validate: passwordErrors,
    submit: changePassword,
    staysOpen: false,
    // The password is already changed here. Declining the confirmation that revokeAllSessions asks
    // for leaves the other sessions signed in but does not undo the change, so nothing waits for
    // its outcome.
    onSaved() {
      toast(lang('Password changed successfully!', 'Nenosiri limebadilishwa!'));
      form.reset(BLANK);
      // The new password shuts nobody out who is signed in already.
      void revokeAllSessions();
    },
  });
  const { fields } = form;
  return (
    <Card title={lang('Password', 'Nenosiri')}>
      <Form form={form} columns={3} submitLabel={lang('Change password', 'Badilisha nenosiri')}>
        <PasswordField
          id="pw-current"
          autoComplete="current-password"
          field={fields.currentPassword}
          label={lang('Current password', 'Nenosiri la sasa')}
          required
        />
        <PasswordField id="pw-new" required field={fields.newPassword} label={lang('New password', 'Nenosiri jipya')} />
        <PasswordField id="pw-confirm" required field={fields.confirmation} label={lang('Repeat it', 'Lirudie')} />
      </Form>
    </Card>
  );
}

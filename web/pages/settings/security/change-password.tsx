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

const BLANK = { currentPassword: '', newPassword: '', confirmation: '' };

function passwordErrors({ currentPassword, newPassword, confirmation }: typeof BLANK) {
  return {
    currentPassword:
      !currentPassword && lang('Please enter your current password.', 'Tafadhali weka nywila yako ya sasa.'),
    newPassword: newPassword
      ? shortPasswordError(newPassword)
      : lang('Please enter a new password.', 'Tafadhali weka nywila mpya.'),
    confirmation: confirmation !== newPassword && lang('New passwords do not match.', 'Nywila mpya hazilingani.'),
  };
}

async function changePassword({ currentPassword, newPassword }: typeof BLANK) {
  const result = await companyData.call('POST /auth/change-password', { body: { currentPassword, newPassword } });
  const refused = lang(
    'Failed to change password. Check your current password.',
    'Imeshindwa kubadilisha nywila. Hakiki nywila yako ya sasa.',
  );
  return result.ok ? result : failureText(result, refusedOrRetry(refused));
}

export function ChangePasswordCard() {
  const form = useForm({
    initial: BLANK,
    validate: passwordErrors,
    submit: changePassword,
    onSaved() {
      toast(lang('Password changed successfully!', 'Nywila imebadilishwa!'));
      form.reset(BLANK);
    },
  });
  const { fields } = form;
  return (
    <Card title={lang('Password', 'Nywila')}>
      <Form form={form} columns={3} submitLabel={lang('Change password', 'Badilisha nywila')}>
        <PasswordField
          id="pw-current"
          autoComplete="current-password"
          field={fields.currentPassword}
          label={lang('Current password', 'Nywila ya sasa')}
        />
        <PasswordField id="pw-new" field={fields.newPassword} label={lang('New password', 'Nywila mpya')} />
        <PasswordField id="pw-confirm" field={fields.confirmation} label={lang('Repeat it', 'Irudie')} />
      </Form>
    </Card>
  );
}

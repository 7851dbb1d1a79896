/*
 * Lets an employee change their own photo and password from the portal. The photo is sent as soon
 * as EmployeePhoto reports a new value, while the password goes through a form that
 * passwordProblem checks before anything is posted. A saved photo is written back into the shared
 * profile, so the page shows it without another request; a saved password leaves nothing behind
 * but a toast and an empty form.
 */
import { SHORTEST_PASSWORD } from '#contract/auth/registration.ts';
import { lang } from '#core/language.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { PasswordField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { EmployeePhoto } from '../employee-photo.tsx';
import { FormCard } from './form-card.tsx';
import { profile, selfService, type PanelProps } from './portal-data.ts';

/**
 * Serves as both the starting values and the values the form returns to after a save, and its type
 * is what passwordProblem accepts.
 */
const NO_PASSWORDS = { currentPassword: '', newPassword: '', confirmation: '' };

async function savePhoto(photoUrl: string): Promise<void> {
  // An empty photoUrl means removal, and only that case asks first; declining ends here with no
  // request and no message.
  if (!photoUrl && !(await vxConfirm(lang('Remove your photo?', 'Ondoa picha yako?')))) return;
  const isSaved = await runRequest({
    request: () => selfService.call('POST /hr-payroll/me/photo', { body: { photoUrl } }),
    success: photoUrl ? lang('Photo updated', 'Picha imesasishwa') : lang('Photo removed', 'Picha imeondolewa'),
    failure: lang('Could not update photo', 'Imeshindwa kusasisha picha'),
  });
  // The profile changes only after the server accepted the photo, so a failed request leaves the
  // old picture showing.
  if (isSaved) profile.update((me) => ({ ...me, employee: { ...me.employee, photoUrl } }));
}

/**
 * Returns the first problem found, or false when the values may be sent. Empty fields are tested
 * first, so a blank form asks for both passwords instead of complaining about length.
 */
function passwordProblem({ currentPassword, newPassword, confirmation }: typeof NO_PASSWORDS): string | false {
  if (!currentPassword || !newPassword)
    return lang('Enter your current and new password', 'Weka nenosiri lako la sasa na jipya');
  if (newPassword.length < SHORTEST_PASSWORD)
    return lang('New password must be at least 8 characters', 'Nenosiri jipya liwe na angalau herufi 8');
  return newPassword !== confirmation && lang('New passwords do not match', 'Manenosiri mapya hayalingani');
}

export function Account({ me: { employee } }: PanelProps) {
  const form = useForm({
    initial: NO_PASSWORDS,
    validate: passwordProblem,
    // The confirmation stays in the browser: it has done its work once validation passes.
    submit: ({ currentPassword, newPassword }) =>
      selfService.call('POST /auth/change-password', { body: { currentPassword, newPassword } }),
    failure: lang('Could not change password', 'Imeshindwa kubadilisha nenosiri'),
    onSaved() {
      // Clears all three passwords from the fields once the change is accepted.
      form.reset(NO_PASSWORDS);
      toast(lang('Password updated', 'Nenosiri limesasishwa'));
    },
  });
  const { fields } = form;
  return (
    <>
      <Card title={lang('My photo', 'Picha yangu')}>
        <EmployeePhoto name={employee.fullName} photoUrl={employee.photoUrl} onChange={savePhoto} />
      </Card>
      <FormCard
        title={lang('Password', 'Nenosiri')}
        form={form}
        submitLabel={lang('Change password', 'Badilisha nenosiri')}
      >
        <PasswordField
          id="acc-cur"
          label={lang('Current password', 'Nenosiri la sasa')}
          autoComplete="current-password"
          field={fields.currentPassword}
        />
        <PasswordField id="acc-new" label={lang('New password', 'Nenosiri jipya')} field={fields.newPassword} />
        <PasswordField id="acc-conf" label={lang('Repeat the new one', 'Rudia jipya')} field={fields.confirmation} />
      </FormCard>
    </>
  );
}

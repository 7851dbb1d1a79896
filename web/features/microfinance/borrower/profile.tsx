/*
 * Shows the borrower's profile: read-only particulars, a form to update KYC details, and a form to
 * change the password. All three wait for the shared borrower resource. The KYC form follows that
 * resource as it changes, but only while nothing unsaved has been typed. The password form keeps
 * its own state and can be given a different rule by the page that uses it.
 */
import { useEffect } from 'preact/hooks';
import { withUsualKeys } from '#contract/microfinance/clients/client.ts';
import type { Borrower } from '#contract/microfinance/portal/borrower-portal.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { PasswordField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Row } from '#ui/screen/layout.tsx';
import { identityKinds } from '../../identity/identity-fields.tsx';
import { employmentStatuses, genders } from '../client-terms.ts';
import { deadEmail } from '../kyc/kyc-values.ts';
import { statusLook } from '../terms.ts';
import { borrower, borrowerData, reasonOr } from './borrower-data.ts';
import { borrowerKyc, BorrowerKycFields, borrowerKycInput, BureauConsent, type KycWording } from './borrower-kyc.tsx';
import { shortPasswordProblem } from './password-rule.ts';

/**
 * Missing parts are filtered out before joining, so a name without a middle name has no double
 * space and a location without a ward has no empty comma. An ID number without a kind is labelled
 * as 'nida'.
 */
function Particulars(client: Borrower) {
  const { group, nationalId } = client;
  return (
    <Card id="profile-grid">
      <Facts
        facts={[
          {
            label: lang('Full Name', 'Jina Kamili'),
            value: [client.firstName, client.middleName, client.lastName].filter(Boolean).join(' '),
          },
          { label: lang('Client Number', 'Namba ya Mteja'), value: client.clientNumber },
          {
            label: lang('Group', 'Kikundi'),
            value: group
              ? `${group.groupName} (${group.groupNumber})`
              : lang('Not in a group', 'Hayupo kwenye kikundi'),
          },
          { label: WORDS.phone(), value: formatPhone(client.phoneNumber) },
          { label: WORDS.email(), value: client.email },
          {
            label: lang('National ID', 'Kitambulisho'),
            wide: Boolean(nationalId),
            value: nationalId && `${identityKinds.label(client.nationalIdType || 'nida')}: ${nationalId}`,
          },
          { label: lang('Date of Birth', 'Tarehe ya Kuzaliwa'), value: formatCalendarDate(client.dateOfBirth) },
          { label: lang('Gender', 'Jinsia'), value: genders.label(client.gender ?? '') },
          {
            label: lang('Location', 'Mahali'),
            value: [client.village, client.ward, client.district, client.region].filter(Boolean).join(', '),
          },
          { label: lang('Employment', 'Kazi'), value: employmentStatuses.label(client.employmentStatus ?? '') },
          { label: lang('Business', 'Biashara'), value: client.businessName },
          { label: WORDS.status(), value: statusLook(client.status).label },
          { label: lang('Member Since', 'Mwanachama Tangu'), value: formatCalendarDate(client.onboardedAt) },
        ]}
      />
    </Card>
  );
}

/**
 * The form is filled through borrowerKyc and sent through borrowerKycInput, so a new field has to
 * be handled in both directions.
 */
function KycUpdate({ client, idPlaceholder }: KycWording & { client: Borrower }) {
  const form = useForm({
    initial: borrowerKyc(client),
    record: editedSettings(borrower, client, borrowerKyc),
    async submit(values) {
      const body = borrowerKycInput(values);
      // If deadEmail gives any result, that becomes the outcome of the submit and the PUT is not
      // sent. Only null or undefined lets the save go ahead.
      return (await deadEmail(body)) ?? borrowerData.call('PUT /mf/client-portal/kyc', { body });
    },
    // The reply goes through withUsualKeys before borrowerKyc reads it, and then refills the form
    // as its new starting point.
    onSaved(saved) {
      // What was typed while the save was under way stays.
      if (!form.dirty.value) form.reset(borrowerKyc(withUsualKeys(saved)));
      toast(lang('KYC saved.', 'KYC imehifadhiwa.'));
    },
    failure: reasonOr(lang('KYC save failed', 'KYC imeshindikana kuhifadhiwa')),
  });
  // Rereads the borrower once, when the form mounts, since the held copy may be old. The void
  // keeps the promise from being returned to useEffect, which expects a cleanup function or
  // nothing.
  useEffect(() => void borrower.reload({ quietly: true }), []);
  // Brings a newer client, such as the one from the reload above, into the form. The dirty check
  // is what keeps a late reply from wiping out typing.
  useEffect(() => {
    if (!form.dirty.value) form.reset(borrowerKyc(client));
  }, [client]);
  return (
    <Card title={lang('Update your details', 'Sasisha taarifa zako')}>
      <Form form={form} columns={1}>
        <BorrowerKycFields fields={form.fields} photoUrl={client.photoUrl} idPlaceholder={idPlaceholder} />
        <BureauConsent field={form.fields.crbConsentGiven} />
      </Form>
    </Card>
  );
}

/**
 * Serves as the blank form, as the value to reset to, and as the type that a passwordProblem
 * callback receives.
 */
const NO_PASSWORDS = { currentPassword: '', newPassword: '' };

interface ProfileProps extends KycWording {
  /** For a page that asks more of a new password than the lender's own portal. */
  passwordProblem?: (passwords: typeof NO_PASSWORDS) => string | false;
}

function PasswordChange({ passwordProblem }: ProfileProps) {
  const title = lang('Change password', 'Badilisha nenosiri');
  const form = useForm({
    initial: NO_PASSWORDS,
    // A given passwordProblem replaces the checks below and does not add to them, so it must also
    // deal with empty fields itself. Otherwise, a blank field gives one message for the whole
    // form, while a short new password is reported on its own field.
    validate(passwords) {
      if (passwordProblem) return passwordProblem(passwords);
      return passwords.currentPassword && passwords.newPassword
        ? { newPassword: shortPasswordProblem(passwords.newPassword) }
        : lang('Please fill in both fields', 'Tafadhali jaza sehemu zote');
    },
    submit: (body) => borrowerData.call('POST /mf/client-portal/change-password', { body }),
    onSaved() {
      // Clears both passwords from the form after a successful change; a failed one leaves them to
      // be corrected.
      form.reset(NO_PASSWORDS);
      toast(lang('Password updated!', 'Nenosiri limesasishwa!'));
    },
    failure: reasonOr(lang('Password change failed', 'Kubadilisha nenosiri kumeshindikana')),
  });
  return (
    <Card title={title}>
      <Form
        form={form}
        footer={
          <Row justify="end">
            <SubmitButton of={form} variant="secondary">
              {title}
            </SubmitButton>
          </Row>
        }
      >
        <PasswordField
          id="pw-current"
          label={lang('Current password', 'Nenosiri la sasa')}
          autoComplete="current-password"
          field={form.fields.currentPassword}
        />
        <PasswordField id="pw-new" label={lang('New password', 'Nenosiri jipya')} field={form.fields.newPassword} />
      </Form>
    </Card>
  );
}

/**
 * Loaded hands over a client only when there is one, so the parts below need no check for a
 * missing borrower.
 */
export function Profile(props: ProfileProps) {
  return (
    <Loaded resource={borrower}>
      {(client) => (
        <>
          <Particulars {...client} />
          <KycUpdate client={client} idPlaceholder={props.idPlaceholder} />
          <PasswordChange {...props} />
        </>
      )}
    </Loaded>
  );
}

/**
 * Without props, the password form falls back to the built-in rule.
 */
export const View = () => <Profile />;

/*
 * Shows the public form with which a person asks about their personal data, beside a short
 * explanation. `RequestForm` holds the answers through `useForm`, and its `submit` passes them to
 * `openLetter`, which opens a ready letter by mail or WhatsApp. Both buttons share that one
 * submit, and the `byWhatsApp` ref tells it which channel was chosen. The module that writes the
 * letter is loaded apart from the page and fetched early, once the form is mounted.
 */
import { Mail, MessageCircle } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { onDemand } from '#shell/on-demand.ts';
import { SiteFrame } from '#shell/public/site-frame.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { phoneProblem } from '#ui/form/phone-problem.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Grid, Row } from '#ui/screen/layout.tsx';

/** The English wording is the value, since it goes into the letter. */
const choices = (swahiliByValue: Record<string, string>) =>
  Object.entries(swahiliByValue).map(([value, swahili]) => ({ value, label: lang(value, swahili) }));

/**
 * The keys are what the form keeps and the letter prints; the texts beside them are only Swahili
 * labels. Rewording a key changes the letter, and the `role` in `BLANK_REQUEST` has to stay one of
 * these keys.
 */
const ROLES = {
  'Vexla user': 'Mtumiaji wa Vexla',
  'Customer of a business that uses Vexla': 'Mteja wa biashara inayotumia Vexla',
  'Employee of a business that uses Vexla': 'Mfanyakazi wa biashara inayotumia Vexla',
  'Authorised representative': 'Mwakilishi aliyeidhinishwa',
  Other: 'Nyingine',
};

const REQUEST_TYPES = {
  'Access my data': 'Kuona taarifa zangu',
  'Correct my data': 'Kusahihisha taarifa zangu',
  'Delete my data': 'Kufuta taarifa zangu',
  'Withdraw consent': 'Kuondoa ridhaa',
  'Stop marketing messages': 'Kusitisha jumbe za matangazo',
  Other: 'Nyingine',
};

/**
 * The answer is only written in the letter as a wish for the reply. Which button is pressed, not
 * this choice, decides how the letter is opened.
 */
const CHANNELS = { Email: 'Barua pepe', WhatsApp: 'WhatsApp', 'Phone call': 'Kupigiwa simu' };

/**
 * The three selects start on a real choice, so the letter has a role, a type and a contact even if
 * they are left untouched. `confirmed` serves the checkbox alone: the letter's closing sentence is
 * fixed text and does not read it.
 */
const BLANK_REQUEST = {
  name: '',
  organisation: '',
  email: '',
  phone: '',
  role: 'Vexla user',
  type: 'Access my data',
  details: '',
  contact: 'Email',
  reference: '',
  confirmed: false,
};

/**
 * Called once when the form mounts and again at submit. A module that has been loaded is not
 * fetched twice, so the second call normally has it at hand.
 */
const loadLetter = () => import('./privacy-letter.ts');

function RequestForm() {
  // A ref and not state, because `submit` has to see the new value within the same press, before
  // another render.
  const byWhatsApp = useRef(false);
  const form = useForm({
    initial: BLANK_REQUEST,
    // An empty phone number gives `false`, which means no problem, since the field is optional.
    // Anything else that is typed has to pass `phoneProblem`.
    validate: ({ phone }) => ({ phone: phone.trim() !== '' && phoneProblem(phone) }),
    async submit(request) {
      // When `onDemand` yields no module, the submit ends here without opening a letter.
      (await onDemand(loadLetter()))?.openLetter(request, byWhatsApp.current);
      return undefined;
    },
  });
  // While the form is filled in, so that the letter opens within the press.
  useEffect(() => void loadLetter().catch(() => {}), []);
  const { fields } = form;

  // The flag is set before the submit that reads it and cleared only after the wait. Cleared
  // sooner, it could be gone while `submit` still waits for the module, and the mail program would
  // open instead. Clearing it at the end lets a later press of the email button go by mail.
  async function sendConsentWhatsApp() {
    byWhatsApp.current = true;
    await form.submit();
    byWhatsApp.current = false;
  }

  const buttons = (
    <Row>
      <SubmitButton of={form} icon={Mail}>
        {lang('Send by email', 'Tuma kwa barua pepe')}
      </SubmitButton>
      <Button icon={MessageCircle} onClick={sendConsentWhatsApp}>
        {lang('Send by WhatsApp', 'Tuma kwa WhatsApp')}
      </Button>
    </Row>
  );

  return (
    <Form id="consentForm" form={form} footer={buttons}>
      <TextField
        id="cfName"
        field={fields.name}
        label={lang('Full name', 'Jina kamili')}
        required
        autoComplete="name"
      />
      <TextField
        id="cfOrg"
        field={fields.organisation}
        label={lang('Organisation', 'Shirika')}
        autoComplete="organization"
      />
      <TextField
        id="cfEmail"
        type="email"
        field={fields.email}
        label={lang('Email address', 'Barua pepe')}
        autoComplete="email"
      />
      <TextField
        id="cfPhone"
        type="tel"
        field={fields.phone}
        label={lang('Phone number', 'Namba ya simu')}
        autoComplete="tel"
      />
      <SelectField id="cfRole" field={fields.role} label={lang('You are', 'Wewe ni')} options={choices(ROLES)} />
      <SelectField
        id="cfType"
        field={fields.type}
        label={lang('Request type', 'Aina ya ombi')}
        options={choices(REQUEST_TYPES)}
      />
      <TextAreaField
        id="cfDetails"
        field={fields.details}
        label={lang('Details', 'Maelezo')}
        rows={5}
        required={lang('Describe your request.', 'Eleza ombi lako.')}
      />
      <SelectField
        id="cfContact"
        field={fields.contact}
        label={lang('Preferred contact', 'Njia ya mawasiliano')}
        options={choices(CHANNELS)}
      />
      <TextField
        id="cfRef"
        field={fields.reference}
        label={lang('Reference or account ID', 'Kumbukumbu au namba ya akaunti')}
      />
      <CheckboxField
        id="cfConfirm"
        field={fields.confirmed}
        wide
        required={lang('Please confirm to continue.', 'Tafadhali thibitisha ili kuendelea.')}
        label={lang(
          'I confirm the information provided is accurate and I understand verification may be requested.',
          'Nathibitisha kuwa taarifa nilizotoa ni sahihi, na ninaelewa kuwa naweza kuombwa uthibitisho.',
        )}
      />
    </Form>
  );
}

export function PrivacyRequestPage() {
  return (
    <SiteFrame
      title={lang('Privacy & Consent Requests', 'Maombi ya Faragha na Ridhaa')}
      description={lang(
        'Ask to see, correct or delete your personal data, or withdraw your consent.',
        'Omba kuona, kusahihisha au kufuta taarifa zako binafsi, au ondoa ridhaa uliyotoa.',
      )}
    >
      <Grid columns="main-side" align="start">
        <Card>
          <RequestForm />
        </Card>
        <Card title={lang('How it works', 'Jinsi inavyofanya kazi')}>
          <p class="muted">
            {lang(
              'This page writes your request and opens it in your own email or WhatsApp, where you send it. Nothing you type here is stored.',
              'Ukurasa huu huandaa ombi lako na kulifungua kwenye barua pepe au WhatsApp yako, ambapo unalituma. Unachoandika hapa hakihifadhiwi.',
            )}
          </p>
          <p class="muted">
            {lang(
              'We may ask you to prove who you are before we act on it.',
              'Tunaweza kukuomba uthibitishe utambulisho wako kabla ya kulifanyia kazi.',
            )}
          </p>
        </Card>
      </Grid>
    </SiteFrame>
  );
}

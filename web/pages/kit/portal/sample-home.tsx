/*
 * Draws the home of the sample portal, a frame with two tabs around fixed sample data. The account
 * tab needs no request, while the session tab has a button that really calls the server. Signing
 * out goes to the session object that the sign-in form fills, so both must import the same one.
 */
import { House, KeyRound } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { succeed } from '#core/requests/request.ts';
import { serverData } from '#core/requests/server-data.ts';
import { PortalFrame, PortalTabs } from '#shell/portal/portal-frame.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Form } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { session } from './sample-sign-in.tsx';

function Overview() {
  return (
    <Card title={lang('Your account', 'Akaunti yako')}>
      <Facts facts={[{ label: lang('Next payment', 'Malipo yajayo'), value: formatMoney(212_000) }]} />
    </Card>
  );
}

function Refusal() {
  // `succeed` takes the place of a request: submitting hands the values straight back as a
  // successful answer, and nothing is stored.
  const form = useForm({ initial: { note: '' }, submit: succeed });
  return (
    <Card title={lang('The server does not know this token', 'Seva haitambui tokeni hii')}>
      <Form form={form}>
        <TextField field={form.fields.note} label={WORDS.notes()} />
      </Form>
      <Button onClick={() => serverData.call('GET /auth/session')}>{lang('Ask the server', 'Uliza seva')}</Button>
    </Card>
  );
}

/**
 * `session.forget` is passed on as a bare function, so it has to work without `this`.
 */
export function View() {
  const caption = lang('Sample portal', 'Portal ya mfano');
  return (
    <PortalFrame name="Neema Mushi" caption={caption} onSignOut={session.forget}>
      <PortalTabs
        label={caption}
        tabs={[
          { id: 'overview', icon: House, label: WORDS.overview(), panel: <Overview /> },
          { id: 'session', icon: KeyRound, label: lang('Session', 'Kipindi'), panel: <Refusal /> },
        ]}
      />
    </PortalFrame>
  );
}

import { useSignal } from '@preact/signals';
import type { PreparedMailbox } from '#contract/hosting/migration-requests.ts';
import { lang } from '#core/language.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { PasswordField, TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { act } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';
import { domainLabel } from '../frame/fields.tsx';
import {
  createPreparedMailbox,
  discoverMailboxes,
  importMailboxList,
  pasted,
  prepared,
  prepareMailboxMove,
} from './mailbox-queue.ts';
import { emailFields, leaveMailAddress, OldHostLinks, OldLoginFields } from './old-account.tsx';

/** The link is shown and not opened: a window opened after a wait is blocked. */
function OurLogin({ user, service }: { user: string; service: 'cpaneld' | 'webmaild' }) {
  const link = useSignal<string | null>(null);
  const isWebmail = service === 'webmaild';

  async function requestOurLogin() {
    const reply = await act({
      request: () =>
        connector.call('POST /whmcs-connector/migrations/destination/login-url', { body: { user, service } }),
      done: () =>
        lang('Link ready — it expires in a few minutes.', 'Kiungo kiko tayari — kinaisha baada ya dakika chache.'),
      failed: lang('Could not get a link', 'Kiungo hakikupatikana'),
    });
    link.value = safeWebUrl(reply?.url);
  }

  return (
    <>
      <Button size="small" onClick={requestOurLogin}>
        {isWebmail ? lang('Our webmail', 'Webmail yetu') : lang('Our cPanel', 'cPanel yetu')}
      </Button>
      {link.value && (
        <LinkButton size="small" variant="link" newTab href={link.value}>
          {lang('Open', 'Fungua')} {user}
          {isWebmail && ' webmail'} ↗
        </LinkButton>
      )}
    </>
  );
}

function Prepared({ domain, advice, source, destinationAccount, mailboxExists }: PreparedMailbox) {
  const user = destinationAccount?.user;
  return (
    <>
      <Notice tone={source?.ok && user ? 'success' : 'danger'}>{advice}</Notice>
      <Facts
        facts={[
          { label: domainLabel(), value: domain },
          {
            label: lang('Old mailbox', 'Sanduku la zamani'),
            value: source?.ok ? lang('opens', 'linafunguka') : lang('will not open', 'halifunguki'),
          },
          { label: lang('Our account', 'Akaunti yetu'), value: user || lang('not found', 'haipo') },
          {
            label: lang('Address there', 'Anwani huko'),
            value: mailboxExists ? lang('exists', 'ipo') : lang('missing', 'haipo'),
          },
        ]}
      />
      {user && (
        <Row key={user}>
          {!mailboxExists && (
            <Button size="small" onClick={createPreparedMailbox}>
              {lang(`Create it on ${user}`, `Liunde kwenye ${user}`)}
            </Button>
          )}
          <OurLogin user={user} service="cpaneld" />
          <OurLogin user={user} service="webmaild" />
        </Row>
      )}
    </>
  );
}

export function MailboxFinder() {
  return (
    <>
      <Card title={lang('Find a mailbox', 'Tafuta sanduku la barua')}>
        <Stack>
          <FormGrid>
            <TextField
              field={emailFields.address}
              label={lang('Old email address', 'Anwani ya zamani')}
              onBlur={leaveMailAddress}
            />
            <PasswordField
              field={emailFields.mailboxPassword}
              label={lang('Its password', 'Nenosiri lake')}
              autoComplete="off"
            />
            <TextField field={emailFields.ourUser} label={lang('Our cPanel account', 'Akaunti yetu ya cPanel')} />
            <PasswordField
              field={emailFields.ourToken}
              label={lang('Its API token', 'Tokeni yake ya API')}
              autoComplete="off"
            />
          </FormGrid>
          <Row>
            <Button onClick={prepareMailboxMove}>{lang('Look it up', 'Litafute')}</Button>
            <OldHostLinks section="email" />
          </Row>
          {prepared.value && <Prepared {...prepared.value} />}
        </Stack>
      </Card>
      <Grid>
        <Card
          title={lang('Or read the whole account', 'Au soma akaunti nzima')}
          footer={<Button onClick={discoverMailboxes}>{lang('Read its mailboxes', 'Soma masanduku yake')}</Button>}
        >
          <FormGrid>
            <OldLoginFields fields={emailFields} />
          </FormGrid>
        </Card>
        <Card
          title={lang('Or paste a list', 'Au bandika orodha')}
          footer={<Button onClick={importMailboxList}>{lang('Queue the list', 'Panga orodha')}</Button>}
        >
          <TextAreaField
            field={pasted}
            rows={4}
            label={lang('One a line: address, password', 'Moja kwa mstari: anwani, nenosiri')}
          />
        </Card>
      </Grid>
    </>
  );
}

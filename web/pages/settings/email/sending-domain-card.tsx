/*
 * Shows whether the company's domain is authenticated for sending, and starts, reopens or removes
 * that setup. Without a record the card offers to register the domain taken from the company
 * email; with one it shows the domain and the sender in use. The card reads `sendingDomain`, and
 * the steps that change the domain work on that same resource, so card and DNS dialog stay in
 * step.
 */
import { ShieldCheck } from 'lucide-preact';
import type { SendingDomain } from '#contract/notifications/senders.ts';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { ConnectionCard, connectionLook } from '#features/connection-card.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { HostedDomainHint } from '../integrations/web-hosting.tsx';
import { openDnsRecords } from './dns-records-dialog.tsx';
import { isAuthenticated, removeDomainAuth, sendDomainStep, sendingDomain } from './sending-domain.ts';

/**
 * Checked in order: no record, fully authenticated, then still under way. In the last case the
 * badge shows the domain itself, and one failed record is enough to turn it from warning to
 * danger.
 */
function statusLook(record: SendingDomain | null): BadgeLook {
  if (!record) return connectionLook(undefined);
  if (isAuthenticated(record)) return { label: lang('Authenticated', 'Kimethibitishwa'), tone: 'success' };
  return {
    label: record.domain,
    tone: [record.spfStatus, record.dmarcStatus].includes('failed') ? 'danger' : 'warning',
  };
}

const companyDomain = () => settingText(tenantSettings.data, 'email').split('@')[1]?.trim();

/**
 * Registers the domain and then opens the DNS records, stopping with an error message at the first
 * step that fails.
 */
async function registerCompanyDomain(): Promise<void> {
  // Has to finish before `companyDomain` is called, because that reads `tenantSettings.data` and
  // not the result returned here.
  const settings = await tenantSettings.load();
  if (!settings.ok) return toast(failureText(settings), 'error');
  const domain = companyDomain();
  if (!domain) {
    return toast(
      lang(
        'Please set your company email first so we can detect your domain.',
        'Tafadhali weka barua pepe ya kampuni kwanza ili tutambue kikoa chako.',
      ),
      'error',
    );
  }
  const result = await sendDomainStep('setup', domain);
  if (!result.ok)
    return toast(
      lang('Error: ', 'Hitilafu: ') + failureText(result, lang('Setup failed', 'Imeshindwa kusanidi')),
      'error',
    );
  toast(
    lang(
      'Domain registered. Add the DNS records shown, then click Validate.',
      'Kikoa kimesajiliwa. Ongeza rekodi za DNS zilizoonyeshwa, kisha bofya Thibitisha.',
    ),
  );
  // Opened from the answer to the setup step, which holds the record just registered.
  void openDnsRecords(result.data);
}

function RegisteredDomain({ record }: { record: SendingDomain }) {
  // Until both records are verified, emails go out from the deployment's no-reply address, so that
  // is the sender shown.
  const sender = isAuthenticated(record) ? settingText(tenantSettings.data, 'email') : deployment.noReplyAddress;

  function view() {
    // Marks the shared record as out of date before the dialog opens, as its statuses may have
    // changed since. The dialog still has `record` to draw from.
    sendingDomain.invalidate();
    void openDnsRecords(record);
  }

  return (
    <>
      <Facts
        facts={[
          { label: lang('Domain', 'Kikoa'), value: record.domain },
          { label: lang('Sender', 'Mtumaji'), value: sender },
        ]}
      />
      <Row>
        <Button onClick={view}>{WORDS.view()}</Button>
        <Button variant="ghost" onClick={() => removeDomainAuth(record.domain)}>
          {WORDS.remove()}
        </Button>
      </Row>
    </>
  );
}

/**
 * `record` is null when the company has no domain yet. The card then shows the domain that would
 * be registered, if the company email yields one, above the Configure button.
 */
export function SendingDomainCard() {
  return (
    <ConnectionCard
      icon={ShieldCheck}
      title={lang('Sending domain', 'Kikoa cha kutuma')}
      description={lang(
        'Prove that your domain is yours, so that emails carry its name and avoid spam folders.',
        'Thibitisha kuwa kikoa ni chako, ili barua pepe zibebe jina lake na zisiishie kwenye taka.',
      )}
      resource={sendingDomain}
      status={statusLook}
    >
      {(record) => (
        <>
          <HostedDomainHint />
          {record ? (
            <RegisteredDomain record={record} />
          ) : (
            <>
              {companyDomain() && <Facts facts={[{ label: lang('Domain', 'Kikoa'), value: companyDomain() }]} />}
              <Row>
                <Button onClick={registerCompanyDomain}>{lang('Configure', 'Sanidi')}</Button>
              </Row>
            </>
          )}
        </>
      )}
    </ConnectionCard>
  );
}

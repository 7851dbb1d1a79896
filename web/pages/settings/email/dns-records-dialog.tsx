/*
 * Shows the SPF and DMARC records that a domain owner must publish, each with its status and copy
 * buttons, and lets them ask for a new check. The dialog draws from the shared `sendingDomain`
 * resource, which `sendDomainStep` updates after a successful check, so the badges follow the
 * answer while the dialog stays open.
 */
import type { SendingDomain } from '#contract/notifications/senders.ts';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { writeClipboard } from '#ui/actions/copy-text.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { isAuthenticated, sendDomainStep, sendingDomain } from './sending-domain.ts';

function CopyField({ id, label, value }: { id: string; label: string; value: string }) {
  const button = (
    <Button
      variant="link"
      size="small"
      savedLabel={lang('Copied!', 'Imenakiliwa!')}
      onClick={() => writeClipboard(value)}
    >
      {lang('Copy', 'Nakili')}
    </Button>
  );
  // Read-only, because the text must reach the DNS settings exactly as given. The button copies
  // `value` itself, not what the field displays.
  return <TextField readOnly id={id} label={label} value={value} labelAction={button} />;
}

/**
 * Anything other than "verified" or "failed", a missing status included, counts as pending. The
 * pending look sets no tone.
 */
function statusLook(status: string | undefined): BadgeLook {
  if (status === 'verified') return { label: lang('Verified', 'Imethibitishwa'), tone: 'success' };
  return status === 'failed'
    ? { label: lang('Failed', 'Imeshindwa'), tone: 'danger' }
    : { label: lang('Pending', 'Inasubiri') };
}

/**
 * `kind` names the card and also forms the field ids: "spf" gives the title "SPF (TXT)" and the
 * ids `spf-hostname` and `spf-value`. Two records in one dialog therefore need different kinds.
 */
function DnsRecord({
  kind,
  status,
  host,
  value,
}: {
  kind: string;
  status: string | undefined;
  host: string;
  value: string;
}) {
  const { label, tone } = statusLook(status);
  return (
    <Card title={`${kind.toUpperCase()} (TXT)`} actions={<Badge tone={tone}>{label}</Badge>}>
      <CopyField id={`${kind}-hostname`} label={lang('Host name', 'Jina la seva')} value={host} />
      <CopyField id={`${kind}-value`} label={lang('Value', 'Thamani')} value={value} />
    </Card>
  );
}

function DnsRecordsDialog({ opened }: { opened: SendingDomain }) {
  // The shared record comes first, since a validation puts its answer there. `opened` fills in
  // while the resource holds no record.
  const record = sendingDomain.data ?? opened;
  const { domain, dnsRecords } = record;

  // Three outcomes: a failed request, both records verified, or a request that worked while a
  // record is still unverified. The last is a warning rather than an error, as DNS changes take
  // time to spread.
  async function validate() {
    const result = await sendDomainStep('validate', domain);
    if (!result.ok) toast(failureText(result), 'error');
    else if (isAuthenticated(result.data)) toast(lang('Domain authenticated.', 'Kikoa kimethibitishwa.'));
    else
      toast(
        lang(
          'Not found yet. New records can take up to 48 hours to appear.',
          'Bado hazijaonekana. Rekodi mpya zinaweza kuchukua hadi saa 48.',
        ),
        'warning',
      );
  }

  const footer = (
    <>
      <CancelButton>{WORDS.close()}</CancelButton>
      <Button variant="primary" onClick={validate}>
        {lang('Validate', 'Thibitisha')}
      </Button>
    </>
  );
  // For example.com, SPF goes on example.com itself and DMARC on _dmarc.example.com. The DMARC
  // value supplied with the record is used when it has one; a missing or empty value falls back to
  // a policy built from the domain.
  return (
    <Dialog
      id="domain-auth-modal"
      title={domain}
      description={lang(
        "Add these records where your domain's DNS is managed.",
        'Ongeza rekodi hizi mahali DNS ya kikoa chako inaposimamiwa.',
      )}
      footer={footer}
    >
      <Stack>
        {record.detail && <Notice>{record.detail}</Notice>}
        <DnsRecord
          kind="spf"
          status={record.spfStatus}
          host={domain}
          value={`v=spf1 include:${deployment.mailSpfDomain} ~all`}
        />
        <DnsRecord
          kind="dmarc"
          status={record.dmarcStatus}
          host={`_dmarc.${domain}`}
          value={dnsRecords?.dmarc?.value || `v=DMARC1; p=quarantine; rua=mailto:dmarc-reports@${domain}`}
        />
        <Row justify="between">
          <Text strong>DKIM</Text>
          <Badge tone="success">{lang('✓ Auto-configured', '✓ Imesanidiwa yenyewe')}</Badge>
        </Row>
      </Stack>
    </Dialog>
  );
}

export const openDnsRecords = (record: SendingDomain) => openDialog(() => <DnsRecordsDialog opened={record} />);

/*
 * Lays out the email section of messaging: the sending identity and the form in one card, the
 * audience pickers beside it and a table of recent emails below. Two resources made at module
 * level feed it, one with the branding reply and one with email deliveries. The strip and the
 * table each ask for their own to be fresh and show their own loading or failure text, so trouble
 * with one does not blank the other. The strip passes the whole branding reply on to the sender
 * note, which picks its advice from two flags in it.
 */
import type { BrandingReply } from '#contract/documents/sending.ts';
import type { Delivery } from '#contract/messaging/notification-requests.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { leadView } from '#documents/sms-history/lead-view-slot.ts';
import { messagingData } from '#features/messaging-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { statusBadge } from '../frame/status-badge.ts';
import { channelOf } from '../log/message-log.ts';
import { AudiencePickers } from './audience-pickers.tsx';
import { EmailForm } from './email-form.tsx';

/**
 * Used twice: as the limit asked of the server, and as the cut after the table has filtered by
 * channel. The filter has to come before the cut: if 50 mixed rows arrive with 20 emails among
 * them, cutting first could lose the emails below row 30.
 */
const MOST_LISTED = 30;

/** A server may send those of every channel. */
const deliveries = messagingData.list('GET /notifications', 'deliveries?', {
  query: { channel: 'email', limit: MOST_LISTED },
});

const identity = messagingData.resource('GET /email/branding');

/**
 * A tenant with its own SMTP sees nothing, one with neither SMTP nor fallback sees the warning,
 * and one on the fallback is invited to connect. The props are partial, and a missing flag counts
 * as false, so with both missing the warning shows.
 */
function SenderNote({ tenantSmtpConfigured, platformFallbackAvailable }: Partial<BrandingReply>) {
  if (tenantSmtpConfigured) return null;
  if (!platformFallbackAvailable) {
    return (
      <Text tone="warning" size="small">
        {lang(
          'No email sender configured — connect SMTP under Settings → Integrations.',
          'Hakuna mtumaji wa barua pepe — unganisha SMTP kwenye Mipangilio → Miunganisho.',
        )}
      </Text>
    );
  }
  return (
    <Text size="small">
      <a href="/settings/#integrations">{lang('Connect your own SMTP', 'Unganisha SMTP yako')}</a>
      {lang(' to send from your own domain.', ' ili kutuma kutoka kikoa chako.')}
    </Text>
  );
}

function IdentityStrip() {
  useFresh(identity);
  // Loading is ruled out before the data is looked at; otherwise a first load, which has no
  // branding yet, would show the text for an unavailable identity.
  if (identity.state.value.status === 'loading') return <p class="muted">{WORDS.loading()}</p>;
  const branding = identity.data?.branding;
  if (!branding)
    return (
      <p class="muted">
        {lang('Sending identity unavailable right now.', 'Utambulisho wa mtumaji haupatikani kwa sasa.')}
      </p>
    );
  return (
    <Row id="emailBrandStrip">
      {branding.companyLogo && (
        <img src={branding.companyLogo} alt="" style={{ height: '26px', maxWidth: '80px', objectFit: 'contain' }} />
      )}
      <span class="muted">
        {lang('Sent as ', 'Inatumwa kama ')}
        <strong>{branding.companyName || lang('your company', 'kampuni yako')}</strong>
        {branding.companyEmail && lang(' · replies go to ', ' · majibu yanaenda ') + branding.companyEmail}
      </span>
      <SenderNote {...identity.data} />
    </Row>
  );
}

function History() {
  useFresh(deliveries);
  // The slot may be empty. The table then gets that empty value in place of a click handler. With
  // a drawer present, clicking a delivery that has no recipient email opens nothing.
  const drawer = leadView.value;
  return (
    <Card flush title={lang('Recent emails', 'Barua pepe za karibuni')}>
      <Loaded
        resource={deliveries}
        failed={lang('Could not load email history.', 'Imeshindwa kupakia historia ya barua pepe.')}
      >
        {(all) => (
          <Table<Delivery>
            cards
            id="emailHistoryBody"
            rows={all.filter((delivery) => channelOf(delivery) === 'email').slice(0, MOST_LISTED)}
            empty={lang('No emails sent yet.', 'Bado hakuna barua pepe iliyotumwa.')}
            rowHint={lang('Open this person', 'Fungua mtu huyu')}
            onRowClick={drawer && (({ recipientEmail }) => recipientEmail && drawer.openByEmail(recipientEmail))}
            columns={[
              dateColumn(WORDS.date(), (mail) => mail.createdAt || mail.dispatchedAt),
              textColumn(lang('Recipient', 'Mpokeaji'), (mail) => mail.recipientEmail, { phone: 'title' }),
              textColumn(lang('Subject', 'Mada'), (mail) => mail.renderedSubject || mail.templateKey, {
                phone: 'double',
              }),
              badgeColumn(WORDS.status(), (mail) => statusBadge(mail.status)),
            ]}
          />
        )}
      </Loaded>
    </Card>
  );
}

export function View() {
  return (
    <Screen id="tab-email" title={WORDS.email()}>
      <Grid columns="main-side" align="start">
        <Card>
          <Stack>
            <IdentityStrip />
            <EmailForm />
          </Stack>
        </Card>
        <AudiencePickers />
      </Grid>
      <History />
    </Screen>
  );
}

/*
 * Shows the two public links an organiser shares with guests, one for pledging and one for
 * reporting a payment, each with buttons to copy and open it. Both carry the same event token and
 * differ only in their path.
 */
import { Copy, ExternalLink } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { withQuery } from '#core/requests/request.ts';
import { publicOrigin } from '#core/surface/public-origin.ts';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { copyText } from '#ui/actions/copy-text.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import type { InEvent } from '../frame/event-view.tsx';

function LinkRow({ label, path, token }: { label: string; path: string; token: string | undefined }) {
  // The token goes into the query as e, and the path is resolved against the public origin, not
  // the address of the current page. Without a token the link is empty too, so a dash stands in
  // its place and the buttons are left out, which keeps a link without its event from being
  // shared.
  const link = token && new URL(withQuery(path, { e: token }), publicOrigin()).href;
  return (
    <Stack gap="small">
      <strong>{label}</strong>
      <code class="message-box">{link || '—'}</code>
      {link && (
        <Row>
          <Button size="small" icon={Copy} onClick={() => copyText(link)}>
            {lang('Copy', 'Nakili')}
          </Button>
          <LinkButton size="small" icon={ExternalLink} href={link} newTab>
            {WORDS.open()}
          </LinkButton>
        </Row>
      )}
    </Stack>
  );
}

export function PublicLinks({ workspace: { event } }: InEvent) {
  return (
    <Card
      title={lang('Links for guests', 'Viungo vya waalikwa')}
      description={lang(
        'What guests send there counts once you approve it under Claims.',
        'Wanachotuma waalikwa huko huhesabiwa ukishakiidhinisha kwenye Madai.',
      )}
    >
      <Grid>
        <LinkRow label={lang('To pledge', 'Kutoa ahadi')} path="/ahidihapa/" token={event.publicToken} />
        <LinkRow
          label={lang('To report a payment', 'Kutuma ushahidi wa malipo')}
          path="/ushahidimalipo/"
          token={event.publicToken}
        />
      </Grid>
    </Card>
  );
}

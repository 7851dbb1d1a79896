/*
 * Lays out the accounts page: connect buttons, the existing connections beneath them, and the
 * account list. The view starts the health check itself, so the lists it renders stay plain
 * readers of the shared resources.
 */
import { lang } from '#core/language.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { adsData, connections } from '../ads-data.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { AccountList, ConnectButton, ConnectionList, useHealthCheck } from './account-lists.tsx';

/**
 * Stands in while the platforms are loading, when the request fails, and when the server answers
 * with an empty list, so there is something to connect.
 */
const USUAL_PLATFORMS = ['meta', 'google', 'x'];

export function View() {
  useHealthCheck();
  // Just the data is read here, so a failure of this request shows no error and the usual
  // platforms are offered.
  const offered = adsData.useList('GET /ads-manager/platforms', 'platforms?').data;
  return (
    <Screen
      title={ADS_WORDS.accounts()}
      description={lang(
        'Linked advertising accounts across platforms. Funding-source & token-health are monitored continuously.',
        'Akaunti za matangazo zilizounganishwa kwenye majukwaa yote. Chanzo cha fedha na uhai wa idhini hufuatiliwa wakati wote.',
      )}
    >
      <Card title={lang('Connect a platform', 'Unganisha jukwaa')}>
        <Stack>
          <Row>
            {(offered?.length ? offered : USUAL_PLATFORMS).map((platform) => (
              <ConnectButton key={platform} platform={platform} />
            ))}
          </Row>
          <Loaded resource={connections()}>{(rows) => rows.length > 0 && <ConnectionList rows={rows} />}</Loaded>
        </Stack>
      </Card>
      <AccountList />
    </Screen>
  );
}

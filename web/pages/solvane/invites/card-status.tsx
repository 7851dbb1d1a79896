import { MINUTE_MS } from '#contract/durations.ts';
import { arrivalText } from '#contract/solvane/arrival.ts';
import { catalogueItem, PHOTO_STYLES } from '#contract/solvane/card-catalogue.ts';
import type { CardStatus, Card as EntranceCard } from '#contract/solvane/card.ts';
import { lang } from '#core/language.ts';
import { usePolling } from '#core/time/polling.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { eventData, signed } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { cardDialogs, cardsTab, catalogLabel } from './card-data.ts';
import { cardSeasonLine, smsAllLine } from './card-wording.ts';

export const cardTools = () => import('./card-tools.tsx');

function Line({ text, actions }: { text: string; actions: OptionalItems<Action> }) {
  return (
    <Stack gap="tight">
      <p>{text}</p>
      <Row>
        <ActionButtons actions={actions} />
      </Row>
    </Stack>
  );
}

type StatusProps = InEvent & { status: CardStatus; cards: EntranceCard[] };

function PhotoLine({ workspace, status, cards }: StatusProps) {
  const choose = async () => (await forDialog(import('./card-photo.tsx')))?.showCardPhoto(workspace, status);
  if (!status.hasPhoto) {
    return (
      <Line
        text={`📷 ${lang('The cards have no couple photo.', 'Kadi hazina picha ya wachumba.')}`}
        actions={[{ label: lang('Add photo', 'Weka picha'), run: choose }]}
      />
    );
  }
  async function preview() {
    const sample = cards.find(({ persons }) => persons > 0) ?? cards[0];
    if (sample) await (await cardDialogs()).openCardPdf(workspace, sample);
    else toast(lang('No guest to preview with', 'Hakuna mwalikwa wa kuhakiki naye'), 'error');
  }
  const remove = () =>
    runRequest({
      confirm: `${WORDS.remove()}?`,
      request: () => eventData.call('DELETE /solvane/events/:eventId/cards/photo', { params: workspace.params }),
    });
  return (
    <Line
      text={`📷 ${lang('Couple photo is on the cards · ', 'Picha ya wachumba iko kwenye kadi · ')}${catalogLabel(catalogueItem(PHOTO_STYLES, status.photoStyle))}`}
      actions={[
        { label: lang('Change', 'Badilisha'), run: choose },
        { label: lang('Preview a card', 'Hakiki kadi'), run: preview },
        { label: WORDS.remove(), run: remove },
      ]}
    />
  );
}

export function CardStatusLines(props: StatusProps) {
  const { workspace, status } = props;
  const { arrivalDate, arrivalTime } = status.settings ?? {};
  const arrival = arrivalText({ arrivalDate: arrivalDate || workspace.event.eventDate?.slice(0, 10), arrivalTime });
  usePolling(() => cardsTab.reload({ quietly: true }), status.smsAll?.running ? MINUTE_MS / 2 : false);
  const stop = () =>
    runRequest({
      confirm: lang(
        'Stop the card SMS to all? Those already sent are not affected.',
        'Simamisha SMS za kadi kwa wote? Waliokwisha pokea hawataathirika.',
      ),
      request: () =>
        eventData.call('POST /solvane/events/:eventId/cards/sms-all', {
          params: workspace.params,
          body: signed({ cancel: true }),
        }),
      success: lang('Stopped.', 'Imesimamishwa.'),
    });
  const arrivalLine = arrival
    ? lang(
        `Arrival at the venue: ${arrival} — on the card SMS, WhatsApp and PDF.`,
        `Kuwasili ukumbini: ${arrival} — kwenye SMS, WhatsApp na PDF ya kadi.`,
      )
    : lang(
        'No arrival time set — cards show the event date only.',
        'Muda wa kuwasili ukumbini haujawekwa — kadi zinaonyesha tarehe ya tukio tu.',
      );
  return (
    <Card title={lang('Sending and look', 'Utumaji na mwonekano')}>
      <Stack>
        {status.smsAll?.running && (
          <Line text={smsAllLine(status.smsAll)} actions={[{ label: lang('Stop', 'Simamisha'), run: stop }]} />
        )}
        <Line
          text={cardSeasonLine(status)}
          actions={[
            {
              label: lang('Sending schedule', 'Ratiba ya kutuma'),
              run: async () => (await forDialog(cardTools()))?.showSchedule(workspace, status),
            },
          ]}
        />
        <Line
          text={`🕒 ${arrivalLine}`}
          actions={[
            {
              label: arrival ? lang('Change', 'Badilisha') : lang('Set arrival time', 'Weka muda wa kuwasili'),
              run: async () => (await forDialog(cardTools()))?.showArrival(workspace, status),
            },
          ]}
        />
        <PhotoLine {...props} />
      </Stack>
    </Card>
  );
}

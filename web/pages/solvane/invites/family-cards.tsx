import { wholePercentOf } from '#contract/numbers.ts';
import { formatPhone } from '#contract/phone-number.ts';
import type { Card as EntranceCard } from '#contract/solvane/card.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { cardTypeLook } from '#features/event-cards/card-face.tsx';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { eventData } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { cardDialogs, cardRefusals } from './card-data.ts';

const sides = vocabulary({
  bibi: ['Bride', 'Bibi harusi'],
  bwana: ['Groom', 'Bwana harusi'],
  other: ['Other', 'Nyingine'],
});

function FamilyCard({ workspace, card }: InEvent & { card: EntranceCard }) {
  const { guestId, displayName, admitted = 0, persons } = card;
  const inside = `${lang('In', 'Wameingia')} ${admitted}/${persons}`;
  const remove = () =>
    runRequest({
      confirm: { message: `${WORDS.delete()}?`, title: displayName, danger: true },
      request: () =>
        eventData.call('DELETE /solvane/events/:eventId/cards/family/:guestId', {
          params: { ...workspace.params, guestId },
        }),
      failure: cardRefusals(),
    });
  const detail = (
    <Stack gap="tight">
      <span>{dotted(cardTypeLook(card).label, card.cardNumberDisplay)}</span>
      <span>{dotted(inside, card.holderName, formatPhone(card.phone))}</span>
      <Progress label={inside} value={Math.min(100, wholePercentOf(admitted, persons))} tone="success" />
    </Stack>
  );
  const actions = [
    { label: 'PDF', run: async () => (await cardDialogs()).openCardPdf(workspace, card) },
    {
      label: WORDS.edit(),
      run: async () => (await forDialog(cardDialogs()))?.showFamilyCardEdit(workspace, card.side ?? 'other', card),
    },
    { label: WORDS.delete(), danger: true, run: remove },
  ];
  return (
    <Item
      title={displayName}
      detail={detail}
      trailing={<ActionButtons actions={actions} inline={1} />}
      onClick={async () => (await forDialog(cardDialogs()))?.showCard(workspace, card)}
    />
  );
}

export function FamilyCards({ workspace, cards }: InEvent & { cards: EntranceCard[] }) {
  const additions = sides.values
    .filter((side) => side === 'other' || !cards.some((card) => card.side === side))
    .map((side) => ({
      label: `+ ${sides.label(side)}`,
      run: async () => (await forDialog(cardDialogs()))?.showFamilyCardEdit(workspace, side),
    }));
  return (
    <Card
      title={lang('Family cards', 'Kadi za familia')}
      actions={<ActionButtons actions={additions} />}
      flush={cards.length > 0}
    >
      {cards.length > 0 ? (
        <ItemList>
          {cards.map((card) => (
            <FamilyCard key={card.guestId} workspace={workspace} card={card} />
          ))}
        </ItemList>
      ) : (
        <p class="muted">
          {lang(
            "One card for a whole family (e.g. the Bride's family · 40 people). Set how many people it lets into the hall.",
            'Kadi moja kwa familia nzima (mf. familia ya Bibi harusi · watu 40). Weka idadi ya watu inaowaruhusu ukumbini.',
          )}
        </p>
      )}
    </Card>
  );
}

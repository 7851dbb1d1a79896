/*
 * Shows the sales pipeline as a board with a column per stage, and the lost deals in a list of
 * their own below. The deals come from the shared `deals` resource. Moving a card calls moveDeal,
 * which changes that same resource, so the columns and their totals follow from the next drawing.
 * Clicking a deal opens its drawer through the lazy openers.
 */
import { Kanban } from 'lucide-preact';
import type { Deal } from '#contract/crm/pipeline-requests.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { StageBoard } from '#ui/display/stage-board.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { worthOf } from '../dashboard/key-figures.ts';
import { openNewOpportunityModal, openOpportunityDetail } from '../openers.ts';
import { dealName, deals, dealStages, stageOf } from '../records.ts';
import { moveDeal } from './move-deal.ts';
import './deal-board.css';

/**
 * A deal without an amount is shown as zero in its own currency.
 */
const amountText = (deal: Deal) => formatMoney(deal.amount ?? 0, deal.currencyCode);

/**
 * An empty company name gives a dash, so the line keeps its place. The date is the expected close
 * or, where none is set, the day the deal was created, without a sign of which it is.
 */
function drawCard(deal: Deal) {
  return (
    <Stack gap="none">
      <strong>{dealName(deal)}</strong>
      <small class="muted">{deal.companyName || '—'}</small>
      <Text figure>{amountText(deal)}</Text>
      <small class="muted">{formatCalendarDate(deal.expectedCloseDate || deal.createdAt)}</small>
    </Stack>
  );
}

function Board({ all }: { all: Deal[] }) {
  // Goes through stageOf, as the board does, so that a column's total covers the same deals as its
  // cards.
  const inStage = (stage: string) => all.filter((deal) => stageOf(deal) === stage);
  // 'lost' gets no column. The other stages keep the order of dealStages, and each is headed by
  // the worth of its deals.
  const stages = dealStages.values
    .filter((id) => id !== 'lost')
    .map((id) => ({ id, ...dealStages.look(id), summary: formatMoney(worthOf(inStage(id))) }));
  // Drawn as a plain list under the board, and left out altogether when no deal is lost.
  const lost = inStage('lost');
  return (
    <>
      <StageBoard
        label={lang('Deals', 'Mikataba')}
        stages={stages}
        cards={all}
        cardKey={({ id }) => id}
        stageOf={stageOf}
        drawCard={drawCard}
        onMove={moveDeal}
        onOpen={({ id }) => openOpportunityDetail(id)}
      />
      {lost.length > 0 && (
        <Card title={lang('Lost deals', 'Mikataba iliyoshindikana')}>
          <ItemList>
            {lost.map((deal) => (
              <Item
                key={deal.id}
                title={dealName(deal)}
                detail={deal.companyName}
                trailing={amountText(deal)}
                onClick={() => openOpportunityDetail(deal.id)}
              />
            ))}
          </ItemList>
        </Card>
      )}
    </>
  );
}

/**
 * Loaded draws its content from the deals once they are there. An empty list gets a hint in place
 * of a board with empty columns.
 */
export function View() {
  useFresh(deals);
  return (
    <Screen
      id="tab-pipeline"
      title={lang('Pipeline', 'Mikataba')}
      mainAction={{ label: lang('New Deal', 'Mkataba Mpya'), run: openNewOpportunityModal }}
    >
      <Loaded resource={deals} failed={lang('Could not load pipeline.', 'Imeshindwa kupakia mikataba.')}>
        {(all) =>
          all.length > 0 ? (
            <Board all={all} />
          ) : (
            <EmptyState icon={Kanban}>
              {lang(
                'No opportunities yet. Create one from a lead.',
                'Bado hakuna mikataba. Unda mmoja kutoka kwa mtarajiwa.',
              )}
            </EmptyState>
          )
        }
      </Loaded>
    </Screen>
  );
}

/*
 * Shows the latest records of the shared `feed` in two places: a card on the page and a longer
 * list sheet. Both cut the feed from the front, which keeps the newest, and both build their rows
 * with `rowOf`, so a record reads the same in either.
 */
import type { ManufacturingAction } from '#contract/manufacturing/action.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { openListSheet, type SheetRow } from '../frame/list-sheet.tsx';
import { detailLine } from './action-words.ts';
import { actorName, feed, recordTitle, typeLabel } from './feed.ts';

/**
 * Cut from a feed that asks for 500 records at most, so raising it past 500 would show no more.
 */
const MOST_IN_SHEET = 120;
const MOST_IN_CARD = 40;

const noActivity = () => lang('No activity yet.', 'Bado hakuna historia.');

/**
 * The type's label serves twice, as the visible badge and as the row's keywords.
 */
function rowOf(action: ManufacturingAction): SheetRow {
  const type = typeLabel(action.actionType);
  return {
    title: recordTitle(action),
    detail: dotted(detailLine(action), actorName(action.actorUserId), formatDateTime(action.createdAt)),
    trailing: <Badge>{type}</Badge>,
    keywords: type,
  };
}

export function openHistoryFeed(): void {
  // Renewed on each opening, before the sheet is given a source drawn from the same feed.
  feed.renew(0);
  const source = partOf(feed, (actions) => actions.slice(0, MOST_IN_SHEET).map(rowOf));
  openListSheet({ title: lang('History', 'Historia'), source, empty: noActivity() });
}

export function HistoryCard() {
  return (
    <Card id="historyPanel" title={lang('History', 'Historia')}>
      <Loaded resource={feed}>
        {(actions) => (
          <ShortList most={MOST_IN_CARD} empty={noActivity()}>
            {actions.slice(0, MOST_IN_CARD).map((action) => (
              <Item key={action.actionId} {...rowOf(action)} />
            ))}
          </ShortList>
        )}
      </Loaded>
    </Card>
  );
}

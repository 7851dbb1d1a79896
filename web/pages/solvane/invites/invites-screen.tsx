import { ClipboardList, Hash, ListChecks, ScanLine, Send } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { formatPhone } from '#contract/phone-number.ts';
import { holdsTyped } from '#contract/search-text.ts';
import type { Card } from '#contract/solvane/card.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { cardTypeLook } from '#features/event-cards/card-face.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, type Column, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import type { Workspace } from '../event-data.ts';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { linkToCardAmounts } from '../frame/set-amounts.tsx';
import { inviteSearch } from '../frame/tab-search.tsx';
import { gateSync } from '../gate/device-roster.ts';
import { openGate } from '../gate/gate-screen.tsx';
import { keptTitle } from '../gate/kept-gate.ts';
import { EVENT_WORDS, TAB_NAMES } from '../words.ts';
import { cardDialogs, cardsTab } from './card-data.ts';
import { CardStatusLines, cardTools } from './card-status.tsx';
import { cardSentLabel } from './card-wording.ts';
import { DesignList } from './design-list.tsx';
import { FamilyCards } from './family-cards.tsx';
import { GateAlone, openGateLabel } from './gate-alone.tsx';
import './invites.css';

const FRESH_MS = 5000;

const guestCards = partOf(cardsTab, ({ cards }) => cards);

/** One to three digits are an easy number alone: they would be in nearly every phone. 0754 begins a phone. */
function cardTest(typed: string): (card: Card) => boolean {
  const text = typed.trim().toLowerCase();
  const typedDigits = /^[\d\s+-]+$/.test(text) ? text.replace(/\D/g, '') : '';
  const digits = typedDigits.replace(/^0/, '');
  return ({ displayName, companionName = '', phone = '', cardNumber, shortNo }) =>
    digits
      ? shortNo === Number(digits) || (typedDigits.length > 3 && `${phone} ${cardNumber}`.includes(digits))
      : holdsTyped(`${displayName} ${companionName}`, text);
}

function doorCell({ persons, admitted = 0 }: Card) {
  if (persons === 0 && admitted === 0) return '—';
  return admitted > 0 ? (
    <Badge tone={admitted >= persons ? 'success' : 'warning'}>{`${admitted}/${persons}`}</Badge>
  ) : (
    `0/${persons}`
  );
}

function contactLine({ phone, type, companionName, companionPhone }: Card): string {
  const companion = type === 'double' && dotted(companionName, formatPhone(companionPhone));
  return formatPhone(phone) + (companion ? ` + ${companion}` : '');
}

const cardColumns = (): Column<Card>[] => [
  textColumn(WORDS.name(), (card) => card.displayName, { strong: true, detail: contactLine }),
  textColumn(lang('Card', 'Kadi'), ({ shortNo, persons }) => (shortNo || persons > 0 ? `No ${shortNo ?? '—'}` : ''), {
    nowrap: true,
    detail: (card) => card.cardNumberDisplay,
  }),
  badgeColumn(WORDS.type(), cardTypeLook),
  amountColumn(EVENT_WORDS.paid(), (card) => card.amountPaidTzs ?? 0),
  textColumn(lang('Sent', 'Imetumwa'), cardSentLabel, {
    tone: (card) => card.sentChannel?.startsWith('failed') && 'danger',
    phone: 'double',
  }),
  { header: lang('At the door', 'Mlangoni'), cell: doorCell },
];

function cardActions(workspace: Workspace, card: Card) {
  const { invitationLink } = card;
  return [
    card.persons > 0 && {
      label: WORDS.send(),
      run: async () => void (await forDialog(cardDialogs()))?.showCardSend(workspace, card),
    },
    {
      label: lang('Card', 'Kadi'),
      run: async () => (await forDialog(cardDialogs()))?.showCardView(workspace, card.guestId),
    },
    { label: WORDS.edit(), run: async () => (await forDialog(cardDialogs()))?.showCardEdit(workspace, card) },
    invitationLink !== undefined && {
      label: lang('Copy invitation link', 'Nakili kiungo cha mwaliko'),
      run: async () => (await cardDialogs()).copyCardLink(invitationLink),
    },
  ];
}

function InvitesScreen({ workspace }: InEvent) {
  const tab = cardsTab.data;
  useFresh(cardsTab, FRESH_MS);
  // The gate must hold the cards before the network goes away.
  useEffect(() => {
    if (!tab) return;
    keptTitle(workspace.event.id).write(workspace.event.title);
    void gateSync(workspace.event.id);
  }, [tab]);
  return (
    <Screen
      title={TAB_NAMES.invites()}
      description={linkToCardAmounts(workspace.event)}
      mainAction={{
        label: openGateLabel(),
        icon: ScanLine,
        run: () => void openGate(workspace.event).then(() => cardsTab.reload({ quietly: true })),
      }}
      moreActions={[
        tab && {
          label: lang('Numbering', 'Namba za kadi'),
          icon: Hash,
          run: async () => (await cardTools()).showShortNos(workspace, tab.cards),
        },
        tab && {
          label: lang('SMS to all', 'SMS kwa wote'),
          icon: Send,
          run: async () => (await cardTools()).showSmsToAll(workspace, tab.status, [...tab.cards, ...tab.familyCards]),
        },
        {
          label: lang('Card list', 'Orodha ya kadi'),
          icon: ClipboardList,
          run: async () => (await forDialog(import('./card-list-dialog.tsx')))?.showCardList(workspace),
        },
        {
          label: lang('Attendance', 'Mahudhurio'),
          icon: ListChecks,
          run: async () => (await cardTools()).showAttendance(workspace),
        },
      ]}
    >
      <RecordList<Card>
        source={guestCards}
        rowKey={(card) => card.guestId}
        columns={cardColumns()}
        pageSize={10}
        search={false}
        filter={cardTest(inviteSearch.value)}
        filterKey={inviteSearch.value}
        empty={lang('No guests', 'Hakuna waalikwa')}
        emptyAction={false}
        noMatch={lang('No match.', 'Hakuna anayelingana.')}
        onRowClick={async (card) => (await forDialog(cardDialogs()))?.showCardView(workspace, card.guestId)}
        rowActions={(card) => cardActions(workspace, card)}
      />
      {tab && (
        <Loaded resource={cardsTab}>
          {({ cards, familyCards, status }) => (
            <Grid align="start">
              <FamilyCards workspace={workspace} cards={familyCards} />
              <CardStatusLines workspace={workspace} status={status} cards={cards} />
            </Grid>
          )}
        </Loaded>
      )}
      <DesignList workspace={workspace} />
    </Screen>
  );
}

const SelectedEvent = eventView(InvitesScreen, [cardsTab]);

export const View = () => (
  <>
    <GateAlone />
    <SelectedEvent />
  </>
);

/*
 * Draws the family tab, with the state of the shared pot above the guests who count as family. Pot
 * and guests both come from the workspace. Whether a pot exists decides between the card with its
 * figures and a prompt to set the pledge, and also whether the payment and pledge actions are
 * offered. The screen changes no data itself: payments go to a page action, the pledge to the
 * settings, and members to the same editor and row actions that the guest module provides.
 */
import { House } from 'lucide-preact';
import type { FamilyPot } from '#contract/solvane/family-pot.ts';
import { FAMILY_GROUP, type Guest, isFamily } from '#contract/solvane/guest.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { runPageAction, showSection } from '#core/page-navigation.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { composeSmsTo } from '../event-sms/sms-mode.ts';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { editGuest, guestActions, guestColumns } from '../guests/guest-columns.tsx';
import { EVENT_WORDS, TAB_NAMES } from '../words.ts';
import { DeclaredTotalNotice } from './declared-total.tsx';

/**
 * The keys are the values of the pot's `paymentStatus`, and each entry gives the English word, the
 * Swahili word and the tone of the badge. A new status needs its entry here, or `Pot` has no label
 * to show for it.
 */
const potStatuses = vocabulary({
  unpaid: ['Nothing paid', 'Hawajalipa', 'neutral'],
  partial: ['Part paid', 'Wamelipa sehemu', 'warning'],
  paid: ['Fully paid', 'Wamemaliza', 'success'],
});

const openFamilySettings = () => showSection('settings', { section: 'family' });
/**
 * A function and not a constant, so that the word is chosen when the screen is drawn, in the
 * language of that moment.
 */
const pledgeWord = () => lang('Family pledge', 'Ahadi ya familia');
const membersWord = () => lang('Members', 'Wanafamilia');

/**
 * Status, balance and percentage are shown as the pot holds them, with no sums done here. A change
 * to how they are worked out belongs where the pot is built.
 */
function Pot({ pot }: { pot: FamilyPot }) {
  const { label, tone } = potStatuses.look(pot.paymentStatus);
  return (
    <Card title={lang('Family pot', 'Mfuko wa familia')} actions={<Badge tone={tone}>{label}</Badge>}>
      <Stack>
        <Facts
          facts={[
            { label: pledgeWord(), value: formatMoney(pot.pledgeTzs) },
            { label: EVENT_WORDS.collected(), value: formatMoney(pot.collectedTzs), tone: 'success' },
            { label: EVENT_WORDS.outstanding(), value: formatMoney(pot.remainingTzs) },
            { label: membersWord(), value: pot.memberCount },
          ]}
        />
        <Progress
          label={lang('Progress', 'Maendeleo')}
          value={pot.progressPct}
          detail={`${pot.progressPct}%`}
          tone="success"
        />
      </Stack>
    </Card>
  );
}

/**
 * Takes the place of the pot card until there is a pledge. The button leads to the settings and
 * not to the payment form, because that form refuses to open without a pot.
 */
function NoPot() {
  const setPledge = (
    <Button variant="primary" onClick={openFamilySettings}>
      {lang('Set the family pledge', 'Weka ahadi ya familia')}
    </Button>
  );
  return (
    <Card>
      <EmptyState icon={House} compact action={setPledge}>
        {lang(
          'The family gives as one household, toward one pledge.',
          'Familia huchanga kwa pamoja, kufikia ahadi moja.',
        )}
      </EmptyState>
    </Card>
  );
}

function FamilyScreen({ workspace }: InEvent) {
  // `pot` may be missing, and then `pot && …` below drops the payment and pledge actions. The SMS
  // reminder does not look at the pot and stays.
  const { pot, guests } = workspace;
  return (
    <Screen
      title={TAB_NAMES.family()}
      mainAction={
        pot && { label: lang('Family payment', 'Malipo ya familia'), run: () => runPageAction('new-family-payment') }
      }
      moreActions={[
        {
          label: lang('Remind by SMS', 'Kumbusha kwa SMS'),
          // Hands over an audience and a group name, not the list of members drawn below.
          run: () => composeSmsTo({ audience: 'familia_owing', guestGroup: FAMILY_GROUP }),
        },
        pot && { label: pledgeWord(), run: openFamilySettings },
      ]}
    >
      {pot ? <Pot pot={pot} /> : <NoPot />}
      <DeclaredTotalNotice workspace={workspace} />
      <RecordList<Guest>
        heading={<h2>{membersWord()}</h2>}
        source={guests.filter(isFamily)}
        rowKey={(guest) => guest.id}
        search={false}
        columns={guestColumns(workspace)}
        empty={lang('Guests of the Family group are listed here.', 'Waalikwa wa kundi la Familia wataonekana hapa.')}
        emptyAction={false}
        onRowClick={editGuest}
        rowActions={(guest) => guestActions(workspace, guest)}
      />
    </Screen>
  );
}

/**
 * No reads of its own are passed, as everything the tab draws comes with the workspace.
 */
export const View = eventView(FamilyScreen);

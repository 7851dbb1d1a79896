/*
 * Draws the landing section of the SMS page: a sender warning, four figures, upcoming and recent
 * campaigns, and the birthdays of the week. The figures and the lists draw on the same overview
 * resource, while the SMS balance comes from a resource of its own. The page's shared actions
 * supply the buttons in the header.
 */
import { CalendarClock, Send, Users, Wallet } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { eventsSmsBalance } from '#features/events-sms.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { overview } from '../bulk-data.ts';
import { CampaignRows } from '../campaigns/campaign-rows.tsx';
import { BULK_ACTIONS } from '../page-actions.ts';
import { SenderWarning } from '../settings/sender-warning.tsx';
import { birthdayText, BULK_WORDS, contactName } from '../words.ts';
import { dashboardFigures } from './home-figures.ts';

/**
 * In milliseconds, and shared by both resources so that the balance and the other figures follow
 * the same limit.
 */
const FRESH_MS = 5000;

export function View() {
  // These calls come before the figures are built, because dashboardFigures reads the resources'
  // current data and requests nothing itself.
  useFresh(overview, FRESH_MS);
  useFresh(eventsSmsBalance, FRESH_MS);
  const { sent, contacts, balance, scheduled } = dashboardFigures();
  // The first entry of BULK_ACTIONS becomes the main button and the rest become further actions,
  // so reordering that object changes this screen. Labels are called here, at render, to get their
  // text.
  const [compose, ...quickActions] = Object.values(BULK_ACTIONS).map(({ label, icon, run }) => ({
    label: label(),
    icon,
    run,
  }));
  // Leads to the full campaign list, since the card below shows no more than three of the
  // scheduled campaigns, followed by the recent ones.
  const viewAll = (
    <Button variant="link" onClick={() => showSection('campaigns')}>
      {WORDS.viewAll()}
    </Button>
  );
  // The figure cards stand outside Loaded, so they are drawn even while the overview has no data;
  // the two list cards wait for it. Scheduled campaigns are placed ahead of recent ones, and the
  // empty text needs both lists to be empty. For birthdays, the last five characters are kept,
  // which leaves the month and day, as in 04-17, without the year.
  return (
    <Screen title={WORDS.dashboard()} mainAction={compose} moreActions={quickActions}>
      <SenderWarning />
      <Stack class="vxmh-repeat">
        <KpiStrip>
          <KpiCard {...sent} icon={Send} tone="success" />
          <KpiCard {...contacts} icon={Users} tone="info" />
          <KpiCard {...balance} icon={Wallet} tone="accent" />
          <KpiCard {...scheduled} icon={CalendarClock} tone="warning" />
        </KpiStrip>
      </Stack>
      <Loaded resource={overview}>
        {({ recent, scheduled: coming, birthdays }) => (
          <Grid columns="main-side" align="start">
            <Card title={BULK_WORDS.campaigns()} actions={viewAll} flush>
              {coming.length + recent.length > 0 ? (
                <CampaignRows campaigns={[...coming.slice(0, 3), ...recent]} />
              ) : (
                <EmptyState icon={Send} compact>
                  {lang('Import a list, then send your first SMS.', 'Pakia orodha, kisha tuma SMS yako ya kwanza.')}
                </EmptyState>
              )}
            </Card>
            <Card title={lang('Birthdays this week', 'Siku za kuzaliwa wiki hii')} flush>
              <ShortList most={5} empty={lang('None in the next seven days.', 'Hakuna ndani ya siku saba.')}>
                {birthdays.map((contact) => (
                  <Item
                    key={contact.id}
                    title={contactName(contact)}
                    trailing={birthdayText(contact.birthday?.slice(-5))}
                  />
                ))}
              </ShortList>
            </Card>
          </Grid>
        )}
      </Loaded>
    </Screen>
  );
}

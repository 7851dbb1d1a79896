/*
 * Draws the module's overview: key figures, a week of publishing, the mix of channels, the
 * profiles and the recent posts. Each part reads a shared resource and waits for it through Loaded
 * or LoadedKpi, so one slow source does not hold up the others. The figures and both charts pass
 * their data through isOfActiveProvider, so they follow the chosen provider; the profile list
 * shows the accounts unfiltered. Only the account stats are polled here.
 */
import { useSignal } from '@preact/signals';
import { CalendarClock, Heart, Link2, MessagesSquare, Send, Users } from 'lucide-preact';
import { addDays, today, weekday } from '#contract/calendar-day.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { sumBy } from '#contract/money.ts';
import {
  connectionName,
  isConnected,
  providerLabel,
  type SocialConnection,
} from '#contract/social-media/connection.ts';
import type { Post } from '#contract/social-media/post.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import { weekdayName } from '#core/time/dates.ts';
import { usePolling } from '#core/time/polling.ts';
import { Button } from '#ui/actions/button.tsx';
import { BarChart } from '#ui/charts/bar-chart.tsx';
import { NoChartData } from '#ui/charts/chart-frame.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { accountStats, statsAtOnce } from '../analytics/account-stats.ts';
import { engagementOf } from '../analytics/analytics-rules.ts';
import { connectionStatuses, ProfileChips, ProviderIcon, providerLook } from '../connections/providers.tsx';
import { smOpenConnectProfileModal, smOpenManageConnectionsModal, smOpenPublishModal } from '../frame/openers.ts';
import { conversations, inbox } from '../inbox/inbox-store.ts';
import { distinctTexts, pendingEntries, postDay } from '../posts/post-rules.ts';
import { connections, isOfActiveProvider, posts } from '../social-data.ts';
import { RecentPosts } from './recent-posts.tsx';

/**
 * Longer lists are cut to this many until the user unfolds them.
 */
const PROFILE_FOLD = 8;

function Summary() {
  const stats = statsAtOnce();
  // Counts conversations, not single messages, and judges each by its first message. The Messages
  // card below uses the inbox resource only to wait for loading and takes its number from here.
  const messages = conversations.value.filter(({ first }) => isOfActiveProvider(first)).length;
  return (
    <div class="vxmh-repeat">
      <KpiStrip>
        <LoadedKpi
          icon={Users}
          label={lang('Followers', 'Wafuasi')}
          resource={stats}
          figures={(all) => ({
            value: formatNumber(sumBy(all.filter(isOfActiveProvider), ({ followers }) => followers)),
          })}
        />
        <LoadedKpi
          icon={Heart}
          label={lang('Engagements', 'Miitikio')}
          resource={stats}
          figures={(all) => ({ value: formatNumber(sumBy(all.filter(isOfActiveProvider), engagementOf)) })}
          onClick={() => showSection('analytics')}
        />
        <LoadedKpi
          icon={CalendarClock}
          label={lang('Scheduled', 'Yaliyopangwa')}
          resource={posts()}
          figures={(all) => ({ value: pendingEntries(all.filter(isOfActiveProvider)).length })}
          onClick={() => showSection('calendar')}
        />
        <LoadedKpi
          icon={MessagesSquare}
          label={lang('Messages', 'Jumbe')}
          resource={inbox()}
          figures={() => ({
            value: formatNumber(messages),
            caption:
              messages > 0 &&
              lang('Comments & replies from connected platforms', 'Maoni na majibu kutoka mitandao iliyounganishwa'),
          })}
          onClick={() => showSection('inbox')}
        />
      </KpiStrip>
    </div>
  );
}

function ProfileList({ accounts }: { accounts: SocialConnection[] }) {
  const isExpanded = useSignal(false);
  // Zero or below when everything fits, and then no fold item is drawn. With 11 accounts it is 3,
  // and the item reads "View 3 more...".
  const more = accounts.length - PROFILE_FOLD;
  if (accounts.length === 0) {
    return (
      <EmptyState
        icon={Link2}
        action={<Button onClick={smOpenConnectProfileModal}>{lang('Connect', 'Unganisha')}</Button>}
      >
        {lang(
          'No connected profiles yet. Connect your first social account above.',
          'Bado hakuna akaunti. Unganisha akaunti yako ya kwanza hapo juu.',
        )}
      </EmptyState>
    );
  }
  return (
    <ItemList>
      {accounts.slice(0, isExpanded.value ? undefined : PROFILE_FOLD).map((account) => (
        <Item
          key={account.connectionId}
          leading={<ProviderIcon provider={account.provider} />}
          title={connectionName(account)}
          detail={dotted(
            providerLabel(account.provider),
            isConnected(account) && connectionStatuses.label(account.status),
          )}
          trailing={!isConnected(account) && <Badge tone="warning">{connectionStatuses.label(account.status)}</Badge>}
        />
      ))}
      {more > 0 && (
        <Item
          title={
            isExpanded.value
              ? lang('Show less', 'Onyesha chache')
              : lang(`View ${more} more...`, `Ona ${more} zaidi...`)
          }
          onClick={() => (isExpanded.value = !isExpanded.value)}
        />
      )}
    </ItemList>
  );
}

function Activity({ written }: { written: Post[] }) {
  // Groups the posts of all days, though only seven are looked up. The key from postDay must have
  // the same form as what addDays returns, or no post would be found.
  const byDay = Map.groupBy(written, postDay);
  // Runs from six days ago to today: index 0 gives -6 and index 6 gives 0, so the newest bar is on
  // the right.
  const days = Array.from({ length: 7 }, (_, index) => addDays(today(), index - 6));
  // A day without posts is missing from the map, and the empty list stands in for it. Posts are
  // counted by distinctTexts, so a day's bar may be lower than its number of posts.
  const values = days.map((day) => distinctTexts(byDay.get(day) ?? [], 50));
  const name = lang('Posts', 'Machapisho');
  // Seven zeros count as no activity, even if there are older posts.
  if (!values.some(Boolean))
    return <NoChartData text={lang('No publishing activity yet.', 'Bado hujachapisha chochote.')} />;
  return (
    <BarChart
      label={name}
      height={170}
      labels={days.map((day) => weekdayName(weekday(day), 'short'))}
      series={[{ name, values }]}
      format={String}
    />
  );
}

function ChannelMix({ written }: { written: Post[] }) {
  // Without posts, the mix is drawn from the connected accounts, so the bars then count accounts.
  // Posts arrive already filtered by provider, but the accounts have to be filtered here. Accounts
  // that are not loaded yet count as none.
  const counted: { provider: string }[] =
    written.length > 0 ? written : (connections().data ?? []).filter(isOfActiveProvider);
  // Puts the provider with the most entries first.
  const mix = [...Map.groupBy(counted, ({ provider }) => provider)].toSorted(
    ([, one], [, other]) => other.length - one.length,
  );
  if (mix.length === 0)
    return <NoChartData text={lang('No channel mix to show yet.', 'Bado hakuna mgawanyo wa kuonyesha.')} />;
  // Each bar is measured against the total, not the largest provider. Of 10 posts, 6 on one
  // network and 4 on another fill 6 and 4 tenths.
  return (
    <Stack gap="small">
      {mix.map(([provider, own]) => (
        <Progress
          key={provider}
          color={providerLook(provider).color}
          label={providerLabel(provider)}
          value={own.length}
          max={counted.length}
          detail={own.length}
        />
      ))}
    </Stack>
  );
}

export function View() {
  // Refreshes the stats every minute while the overview is on screen. The cards read them through
  // statsAtOnce, and the quiet reload is meant to leave what is shown in place.
  usePolling(() => accountStats().reload({ quietly: true }), MINUTE_MS);
  const manage = (
    <Button size="small" onClick={smOpenManageConnectionsModal}>
      {lang('Manage', 'Simamia')}
    </Button>
  );
  return (
    <Screen
      id="tab-overview"
      title={WORDS.overview()}
      mainAction={{ label: lang('Create Post', 'Unda Chapisho'), icon: Send, run: () => smOpenPublishModal() }}
      moreActions={[
        { label: lang('Connect a profile', 'Unganisha akaunti'), icon: Link2, run: smOpenConnectProfileModal },
      ]}
    >
      <ProfileChips />
      <Summary />
      <Grid columns="main-side">
        <Stack>
          <Card
            id="sm-engagement-chart"
            title={lang('Publishing activity', 'Machapisho ya wiki')}
            description={lang('Last 7 days', 'Siku 7 zilizopita')}
          >
            <Loaded resource={posts()}>{(all) => <Activity written={all.filter(isOfActiveProvider)} />}</Loaded>
          </Card>
          <Card id="sm-platform-chart" title={lang('Channel mix', 'Mgawanyo wa mitandao')}>
            <Loaded resource={posts()}>{(all) => <ChannelMix written={all.filter(isOfActiveProvider)} />}</Loaded>
          </Card>
        </Stack>
        <Card flush title={lang('Profiles', 'Akaunti')} actions={manage}>
          <Loaded resource={connections()}>{(accounts) => <ProfileList accounts={accounts} />}</Loaded>
        </Card>
      </Grid>
      <RecentPosts />
    </Screen>
  );
}

/*
 * Shows posts on a month grid, with the selected day's posts and the pending ones listed beside
 * it. Month groups the posts by day and hands each cell and the day panel its own group. A click
 * on a day sets the shared signals, upon which the panel switches to that day and the matching
 * cell opens its menu. Composing, viewing and deleting are left to functions from the neighbouring
 * folders.
 */
import { signal } from '@preact/signals';
import { Send } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import { today } from '#contract/calendar-day.ts';
import { connectionName, providerLabel } from '#contract/social-media/connection.ts';
import type { Post } from '#contract/social-media/post.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate, formatDateTime, formatTime } from '#core/time/dates.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { MonthGrid } from '#ui/display/month-grid.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Popover } from '#ui/overlay/popover.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { ProfileChips, ProviderDot, ProviderIcon } from '../connections/providers.tsx';
import { smOpenPublishModal, smViewPost } from '../frame/openers.ts';
import {
  distinctTexts,
  earliestFirst,
  effectiveDate,
  pendingEntries,
  postDay,
  postStatuses,
  postTitle,
  providersOf,
} from '../posts/post-rules.ts';
import { connections, isOfActiveProvider, posts } from '../social-data.ts';
import './calendar.css';

/**
 * Further networks of a day are left out of the cell without a sign.
 */
const MOST_DOTS = 4;
/**
 * Shared by the day panel, which carries this id, and the menu, which scrolls to it.
 */
const DAY_PANEL_ID = 'sm-selected-day';

/**
 * Holds a calendar day, not a month number. Both dates start at the day on which the module was
 * loaded and keep the user's choice when the tab is left.
 */
const month = signal(today());
const selectedDay = signal(today());
/**
 * One flag serves all the cells; selectedDay decides which of them shows the menu.
 */
const isMenuOpen = signal(false);

function DayMenu({ day, count }: { day: string; count: number }) {
  const date = formatCalendarDate(day);
  // Closes the menu before the action runs, so that it does not stay open over a composer or the
  // panel. The action is called without arguments: "Create Post" thus opens the composer with no
  // day, while "Schedule Post" passes one on purpose.
  const closing = (run: () => unknown) => () => {
    isMenuOpen.value = false;
    run();
  };
  // Nothing has to be selected here, because the click that opened the menu already moved the
  // panel to this day. With 'nearest', the page stays still if the panel is in full view.
  function review() {
    document.getElementById(DAY_PANEL_ID)?.scrollIntoView({ behavior: 'smooth', block: 'nearest' });
    toast(lang(`Showing posts for ${date}`, `Machapisho ya ${date}`), 'info');
  }
  return (
    <ItemList label={date}>
      <Item
        title={lang('Schedule Post', 'Panga Chapisho')}
        detail={lang(`Open composer for ${date}`, `Andika kwa ajili ya ${date}`)}
        onClick={closing(() => smOpenPublishModal(day))}
      />
      <Item
        title={lang('Create Post', 'Unda Chapisho')}
        detail={lang('Publish or save as draft.', 'Chapisha au hifadhi kama rasimu.')}
        onClick={closing(smOpenPublishModal)}
      />
      <Item
        title={lang(`View Scheduled (${count})`, `Ona Yaliyopangwa (${count})`)}
        detail={lang('Review everything planned for this date.', 'Pitia yote yaliyopangwa tarehe hii.')}
        onClick={closing(review)}
      />
    </ItemList>
  );
}

/** The Swahili word is too long for a phone's day. */
function dayCount(count: number): string {
  // Three posts read "Machapisho 3" on a wide screen and "3" on a phone; the English wording is
  // the same on both.
  const swahili = isPhoneLayout.value ? String(count) : `${count === 1 ? 'Chapisho' : 'Machapisho'} ${count}`;
  return lang(counted(count, 'post'), swahili);
}

function DayCell({ day, dayPosts }: { day: string; dayPosts: Post[] }) {
  // The popover is positioned from this element, so the ref has to sit on the cell's outer box.
  const anchor = useRef<HTMLDivElement>(null);
  // Counts what distinctTexts() tells apart, while the menu is given the plain number of posts, so
  // the two numbers can differ for one day. At 0 the badge is left out.
  const count = distinctTexts(dayPosts);
  return (
    <div ref={anchor} class="post-day">
      {providersOf(dayPosts)
        .slice(0, MOST_DOTS)
        .map((provider) => (
          <ProviderDot provider={provider} />
        ))}
      {count > 0 && <span class="post-day-count">{dayCount(count)}</span>}
      {selectedDay.value === day && isMenuOpen.value && (
        <Popover anchor={anchor} onClose={() => (isMenuOpen.value = false)}>
          <DayMenu day={day} count={dayPosts.length} />
        </Popover>
      )}
    </div>
  );
}

/** The icon beside it tells the network. */
function accountOf({ connectionId }: Post): string | undefined {
  // Undefined while the connections are loading, or when the post's connection is not among them;
  // the post is then listed without an account name.
  const account = connections().data?.find((known) => known.connectionId === connectionId);
  return account && connectionName(account);
}

/**
 * Expects posts already narrowed to the selected day. The sort works on a copy, so the group made
 * in Month keeps its order.
 */
function SelectedDay({ dayPosts }: { dayPosts: Post[] }) {
  return (
    <Card flush id={DAY_PANEL_ID} title={formatCalendarDate(selectedDay.value)}>
      {dayPosts.length === 0 && (
        <EmptyState compact>{lang('No posts on this day.', 'Hakuna machapisho siku hii.')}</EmptyState>
      )}
      {dayPosts.length > 0 && (
        <ItemList>
          {dayPosts.toSorted(earliestFirst).map((post) => (
            <Item
              key={post.postId}
              leading={<ProviderIcon provider={post.provider} />}
              title={postTitle(post)}
              detail={dotted(formatTime(effectiveDate(post)), accountOf(post), postStatuses.label(post.status))}
              onClick={() => smViewPost(post.postId)}
            />
          ))}
        </ItemList>
      )}
    </Card>
  );
}

/**
 * Receives all the posts, whatever day, month or active provider is chosen. One entry can stand
 * for several providers, so the badge counts entries; View and Delete act on the entry's own post.
 * The code for deleting is loaded only when Delete is pressed.
 */
function Pending({ all }: { all: Post[] }) {
  const entries = pendingEntries(all);
  return (
    <Card
      id="sm-scheduled-posts-list"
      title={lang('Upcoming', 'Yajayo')}
      actions={<Badge tone="info">{lang(`${entries.length} scheduled`, `${entries.length} yamepangwa`)}</Badge>}
    >
      {entries.length === 0 && (
        <EmptyState compact>{lang('No scheduled posts', 'Hakuna machapisho yaliyopangwa')}</EmptyState>
      )}
      <Stack gap="small">
        {entries.map(({ post, providers }) => (
          <div key={post.postId} class="post-entry">
            <strong class="truncate">{postTitle(post)}</strong>
            <Text size="small" tone="neutral">
              {dotted(
                providers.map(providerLabel).join(', '),
                post.scheduledFor ? formatDateTime(post.scheduledFor) : lang('Not scheduled', 'Halijapangwa'),
              )}
            </Text>
            <ActionButtons
              actions={[
                { label: WORDS.view(), run: () => smViewPost(post.postId) },
                { label: WORDS.delete(), run: async () => (await import('../posts/post-view.tsx')).deletePost(post) },
              ]}
            />
          </div>
        ))}
      </Stack>
    </Card>
  );
}

function Month({ all }: { all: Post[] }) {
  // Filtering comes before grouping, so the cells and the day panel agree on the active provider.
  // The keys are the day strings of postDay() and must have the same form as the days that
  // MonthGrid passes to its callbacks, or the lookups find nothing.
  const byDay = Map.groupBy(all.filter(isOfActiveProvider), postDay);
  // Choosing another day moves the open menu along, since only the cell that matches selectedDay
  // renders it. Clicking the selected day again reopens a closed menu.
  function select(day: string) {
    selectedDay.value = day;
    isMenuOpen.value = true;
  }
  // The grid's own events stay empty because DayCell draws everything inside a day. Days without
  // posts have no group and get an empty list.
  return (
    <Grid columns="main-side" align="start">
      <MonthGrid
        month={month.value}
        onMonth={(next) => (month.value = next)}
        weekStartsOn={0}
        weeks={6}
        events={[]}
        selectedDay={selectedDay.value}
        onDayClick={select}
        dayContent={(day) => <DayCell day={day} dayPosts={byDay.get(day) ?? []} />}
      />
      <Stack>
        <SelectedDay dayPosts={byDay.get(selectedDay.value) ?? []} />
        <Pending all={all} />
      </Stack>
    </Grid>
  );
}

export function View() {
  useFresh(posts(), 5000);
  // The main action is wrapped in a function of its own so that the composer opens without a day.
  return (
    <Screen
      id="tab-calendar"
      title={lang('Calendar', 'Kalenda')}
      mainAction={{ label: lang('Create Post', 'Unda Chapisho'), icon: Send, run: () => smOpenPublishModal() }}
    >
      <ProfileChips />
      <Loaded resource={posts()}>{(all) => <Month all={all} />}</Loaded>
    </Screen>
  );
}

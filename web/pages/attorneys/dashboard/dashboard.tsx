/*
 * Builds the firm's dashboard: today's hearings and appointments, renewals due, the member's own
 * tasks and recent activity, all inside the smart search. View keeps three shared resources fresh
 * and the cards read them through Loaded, with the diary and the renewals drawing on the same
 * summary. Rows lead on to the case, calendar or activity behind them. The line under the title
 * and the extra actions follow from the member's role view.
 */
import { CalendarClock, Gavel, Plus, RefreshCw } from 'lucide-preact';
import type { TodaySummary } from '#contract/attorneys/firm-requests.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { inOrder } from '#contract/in-order.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { formatCalendarDate, formatTime } from '#core/time/dates.ts';
import { timeAgo } from '#core/time/time-ago.ts';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { asAction, roleView } from '../access.ts';
import { activityIcon, activityLog, activityTime, loggerOf, openActivity } from '../activity/activity-data.ts';
import { EVERY_FIGURE } from '../figures/every-figure.ts';
import { todaySummary } from '../firm-data.ts';
import { FirmScreen } from '../firm-screen.tsx';
import { shownName } from '../labels/human-label.ts';
import { proceedingTitle } from '../labels/own-terms.ts';
import { caseTitle, clientName, clientsById } from '../labels/record-names.ts';
import { activityKinds } from '../labels/terms.ts';
import { openCase } from '../open-case.ts';
import { roleScopeAction } from '../role-scope/navigation.ts';
import { homeCtas } from '../roles/calls-to-action.ts';
import { SmartSearch } from '../search/smart-search.tsx';
import { addTask, myTasks } from '../tasks/task-data.ts';
import { TaskRows } from '../tasks/task-rows.tsx';
import { institutionChip, subtypeChip } from './chips.ts';

/**
 * Names the member's role for the line under the title. A custom role goes first with its own
 * label, then a preset with its label from firmRoles. A custom role without a label, or no role at
 * all, reads "Your practice".
 */
function roleHomeTitle(): string {
  const { custom, preset, isFullAccess } = roleView.value;
  // Full access without a preset counts as the admin role. Without either, the value is false or
  // undefined, and the next line returns before it could be used as a key.
  const role = preset ?? (isFullAccess && 'attorneys_admin');
  if (custom || !role) return custom?.label ?? lang('Your practice', 'Kazi yako');
  // A role without a Swahili label shows its English one in both languages.
  const { label, swahiliLabel = label } = firmRoles.roles[role];
  return lang(label, swahiliLabel);
}

/**
 * Brings hearings and appointments into one row shape so that they can be sorted together; a list
 * absent from the summary counts as empty.
 */
function Diary({ hearingsToday = [], appointmentsToday = [] }: TodaySummary) {
  const sittings = hearingsToday.map((hearing) => ({
    at: hearing.scheduledAt,
    title: caseTitle({ title: hearing.matterTitle, matterNo: hearing.matterNo }),
    detail: dotted(proceedingTitle(hearing), shownName(hearing.venue)),
    leading: <IconBox icon={Gavel} />,
    // A hearing belongs to a case, so it opens that case at its hearings.
    onClick: () => openCase(hearing.matterId, 'hearings'),
  }));
  const meetings = appointmentsToday.map((appointment) => ({
    at: appointment.startsAt,
    title: shownName(appointment.title),
    detail: appointment.location,
    leading: <IconBox icon={CalendarClock} tone="info" />,
    // An appointment leads to the calendar section as a whole, not to the entry itself.
    onClick: () => showSection('calendar'),
  }));
  // Orders both kinds by start time: a hearing at 09:00 stands between meetings at 08:30 and
  // 10:00. The spread makes a new array, so sorting in place touches neither source.
  const events = [...sittings, ...meetings].sort((first, second) => inOrder(first.at, second.at));
  return (
    <ShortList most={20} empty={lang('Nothing scheduled', 'Hakuna kilichopangwa')}>
      {events.map(({ at, ...item }) => (
        <Item {...item} trailing={<Text figure>{formatTime(at)}</Text>} />
      ))}
    </ShortList>
  );
}

/**
 * The fields needed here are taken out and the rest of the entry goes to caseTitle. A renewal
 * without a matterId has no case to open, so its row gets no click. The badge shows the short
 * subtype and keeps the full one as its title.
 */
function Renewals({ renewalsDue = [] }: TodaySummary) {
  return (
    <ShortList most={8} empty={lang('No renewals in the next 30 days', 'Hakuna uhuishaji katika siku 30 zijazo')}>
      {renewalsDue.map(({ matterId, renewalAt, engagementSubtype, institutions = [], ...matter }) => (
        <Item
          title={caseTitle(matter)}
          detail={dotted(formatCalendarDate(renewalAt), ...institutions.map(institutionChip))}
          leading={<IconBox icon={RefreshCw} tone="warning" />}
          trailing={engagementSubtype && <Badge title={engagementSubtype}>{subtypeChip(engagementSubtype)}</Badge>}
          onClick={matterId ? () => openCase(matterId, 'compliance') : undefined}
        />
      ))}
    </ShortList>
  );
}

function PendingTasks() {
  // Undefined until the tasks have loaded, and the card then has no description. A loaded but
  // empty list gives 0 and reads "0 open". The count covers the whole list, so 12 tasks read "12
  // open" although the rows are limited to 8.
  const count = myTasks.data?.length;
  // The link to Teamwork shows only for members with access to that app, while the button for all
  // tasks stays within this one and is there for everyone.
  return (
    <Card
      id="attTasksDisclosure"
      title={lang('My Tasks Due Soon', 'Kazi Zangu Zinazokaribia')}
      description={count !== undefined && lang(`${count} open`, `${count} zinasubiri`)}
      actions={
        <Button size="small" icon={Plus} onClick={addTask}>
          {lang('Add task', 'Ongeza kazi')}
        </Button>
      }
      footer={
        <Row>
          {hasAppAccess('teamwork') && (
            <LinkButton size="small" variant="ghost" href="/teamwork/">
              {lang('Open Teamwork', 'Fungua Kazi za Timu')}
            </LinkButton>
          )}
          <Button size="small" variant="ghost" onClick={() => showSection('tasks')}>
            {lang('All tasks by client', 'Kazi zote kwa mteja')}
          </Button>
        </Row>
      }
    >
      <Loaded resource={myTasks}>
        {(tasks) => (
          <TaskRows
            isOwn
            tasks={tasks}
            most={8}
            empty={lang('No pending tasks assigned to you', 'Huna kazi zinazosubiri')}
          />
        )}
      </Loaded>
    </Card>
  );
}

/**
 * Shows the 15 newest activities. The arguments of inOrder are swapped to put the latest first,
 * and the sort comes before the slice, since cutting first could drop recent entries. The shared
 * log keeps its own order because toSorted returns a copy. An activity without a purpose is titled
 * by its kind.
 */
function RecentActivity() {
  // Read once for the whole card, so each row finds its client by id in the map instead of
  // searching a list.
  const clients = clientsById.value;
  return (
    <Card title={lang('Recent Activity', 'Shughuli za Karibuni')}>
      <Loaded resource={activityLog}>
        {(activities) => (
          <ShortList most={15} empty={lang('No recent activity', 'Hakuna shughuli za karibuni')}>
            {activities
              .toSorted((first, second) => inOrder(activityTime(second), activityTime(first)))
              .slice(0, 15)
              .map((activity) => (
                <Item
                  key={activity.activityId}
                  title={shownName(activity.purpose) || activityKinds.label(activity.kind)}
                  detail={dotted(
                    clientName(clients.get(activity.clientId ?? '')),
                    loggerOf(activity),
                    timeAgo(activityTime(activity)),
                  )}
                  leading={<IconBox icon={activityIcon(activity.kind)} tone="neutral" />}
                  onClick={() => openActivity(activity.activityId)}
                />
              ))}
          </ShortList>
        )}
      </Loaded>
    </Card>
  );
}

export function View() {
  // The summary feeds two cards but is kept fresh once, here, with the same one-minute span as the
  // tasks and the activity log.
  useFresh(todaySummary, MINUTE_MS);
  useFresh(myTasks, MINUTE_MS);
  useFresh(activityLog, MINUTE_MS);
  // The first call to action is left out of the extra actions: of three, the second and third are
  // listed, followed by the role scope action.
  return (
    <FirmScreen
      section="dashboard"
      figures={EVERY_FIGURE}
      title={WORDS.dashboard()}
      description={roleHomeTitle()}
      moreActions={[...homeCtas(roleView.value).slice(1).map(asAction), roleScopeAction()]}
    >
      <SmartSearch>
        <Grid align="start">
          <Stack>
            <Card title={lang('Today', 'Leo')}>
              <Loaded resource={todaySummary}>{(today) => <Diary {...today} />}</Loaded>
            </Card>
            <PendingTasks />
          </Stack>
          <Stack>
            <Card title={lang('Renewals due', 'Uhuishaji unaokaribia')}>
              <Loaded resource={todaySummary}>{(today) => <Renewals {...today} />}</Loaded>
            </Card>
            <RecentActivity />
          </Stack>
        </Grid>
      </SmartSearch>
    </FirmScreen>
  );
}

/*
 * Lays out a case with its facts and progress steps in one column and its team, engagements and
 * ethical walls in the other. OverviewTab maps the records of the pack to plain rows, and Summary
 * draws all three side lists from them. Permissions are checked while rows and buttons are built,
 * so a forbidden action arrives as false and is not drawn. Removing a person or a wall is
 * confirmed and sent from here, whereas editing an engagement loads the form module first.
 */
import type { Engagement, EthicalWall, MatterPack, StaffAssignment } from '#contract/attorneys/case-records.ts';
import { now } from '#contract/clock.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { Resource } from '#core/requests/resource.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { may, roleView } from '../../access.ts';
import { firm, serviceTypes } from '../../firm-data.ts';
import { firmFailure } from '../../firm-failures.ts';
import { shownName } from '../../labels/human-label.ts';
import { partyRoleTerms } from '../../labels/own-terms.ts';
import { clientLabel } from '../../labels/record-names.ts';
import { personLabel } from '../../pickers/team.ts';
import { canSeeMoney } from '../../roles/role-view.ts';
import { formAction, type TabProps } from '../case-actions.tsx';
import { engagementStatuses, feeModels, staffRoles } from '../case-terms.ts';
import { ProgressSteps } from './progress-steps.tsx';

/**
 * The input of one side card, free of any record type so that the same card serves staff,
 * engagements and walls. The actions accept false so that callers can write a permission check
 * followed by && and the action.
 */
interface SummaryProps {
  title: string;
  empty: string;
  add: Action | false;
  rows: { title: string; detail?: string; badge?: BadgeLook; action?: Action | false }[];
}

/**
 * badge and action are taken out of each row because they are drawn together at its end; the title
 * and detail that remain are spread onto Item. The add button belongs to the card header, so it is
 * there for an empty list too.
 */
function Summary({ title, empty, add, rows }: SummaryProps) {
  return (
    <Card title={title} actions={add && <ActionButtons actions={[add]} />}>
      {rows.length === 0 ? (
        <Text tone="neutral">{empty}</Text>
      ) : (
        <ItemList>
          {rows.map(({ badge, action, ...row }) => (
            <Item
              {...row}
              trailing={
                <>
                  {badge && <Badge tone={badge.tone}>{badge.label}</Badge>}
                  {action && <ActionButtons actions={[action]} />}
                </>
              }
            />
          ))}
        </ItemList>
      )}
    </Card>
  );
}

function Identity({ pack }: TabProps) {
  const { detail, parties = [], hearings = [] } = pack;
  // The name stays undefined when the case has no service, when serviceTypes holds no data, or
  // when the id is not among them.
  const service =
    detail.serviceTypeId &&
    serviceTypes.data?.find(({ serviceTypeId }) => serviceTypeId === detail.serviceTypeId)?.name;
  // Finds the earliest hearing still to come. A missing status counts as scheduled, and deleted
  // hearings are passed over. At 09:00, hearings at 08:00, 15:00 and 11:00 on the same day leave
  // 15:00 and 11:00, and sorting puts 11:00 first. The sort compares text, so it gives time order
  // only while the moments share one ISO format and zone. With none left, next is undefined.
  const [next] = hearings
    .filter(({ status = 'scheduled', deletedAt }) => status === 'scheduled' && !deletedAt)
    .map(({ scheduledAt }) => scheduledAt)
    .filter((moment) => new Date(moment) > now())
    .sort();
  const change = may('matters.write') && formAction(lang('Edit case', 'Hariri shauri'), 'status', pack);
  // toReversed makes a copy. Reversing parties in place would change the pack itself and flip the
  // order again at each render.
  return (
    <Card title={lang('Case', 'Shauri')} actions={change && <ActionButtons actions={[change]} />}>
      <Facts
        facts={[
          { label: lang('Client', 'Mteja'), value: clientLabel(detail.clientId) },
          { label: lang('Service', 'Huduma'), value: shownName(service) },
          { label: lang('Opened', 'Lilifunguliwa'), value: formatCalendarDate(detail.openedAt) },
          { label: lang('Next proceeding', 'Kikao kijacho'), value: formatDateTime(next) },
        ]}
      />
      {parties.length > 0 && (
        <Row>
          {parties.toReversed().map(({ role, name }) => (
            <Badge>{`${partyRoleTerms.label(role)}: ${shownName(name) || '—'}`}</Badge>
          ))}
        </Row>
      )}
    </Card>
  );
}

/**
 * A wall is identified by the case and the user together, so the request needs no id of the wall
 * itself. The question spells out that the person regains sight of the case, since that is the
 * effect of removing it.
 */
function liftAction({ matterId, userId }: EthicalWall): Action {
  const name = personLabel(userId);
  return {
    label: WORDS.remove(),
    run: () =>
      runRequest({
        confirm: lang(
          `Remove the ethical wall around ${name}? ${name} will see this case again.`,
          `Ondoa kizuizi cha taarifa cha ${name}? ${name} ataona tena shauri hili.`,
        ),
        request: () =>
          firm.call('DELETE /attorneys/matters/:matterId/ethical-walls/:userId', { params: { matterId, userId } }),
        success: lang('Ethical wall removed', 'Kizuizi cha taarifa kimeondolewa'),
        failure: firmFailure(),
      }),
  };
}

/**
 * The request names the case and the person but not the role, so the whole WORDS.remove action
 * works without knowing what they were assigned as.
 */
function unassignAction({ matterId, userId }: StaffAssignment): Action {
  const name = personLabel(userId);
  return {
    label: WORDS.remove(),
    run: () =>
      runRequest({
        confirm: lang(`Take ${name} off this case?`, `Ondoa ${name} kwenye shauri hili?`),
        request: () =>
          firm.call('DELETE /attorneys/matters/:matterId/assignments/:userId', { params: { matterId, userId } }),
        success: lang('Taken off the case', 'Ameondolewa kwenye shauri'),
        failure: firmFailure(),
      }),
  };
}

function editEngagement(pack: MatterPack, engagement: Engagement): Action | false {
  const { id } = engagement;
  // An engagement without an id cannot be addressed by the update route, so it gets no edit button
  // whatever the permission. The check also narrows id to a present value for the call below.
  if (!id || !may('engagements.write')) return false;
  return {
    label: WORDS.edit(),
    // The form module is imported on the click, so its code is not needed to show the tab. If
    // forDialog yields nothing, ?. ends the action without opening a dialog. Repeating id after
    // the spread gives the object the required id that openEngagementForm asks for.
    run: async () => (await forDialog(import('./overview-forms.tsx')))?.openEngagementForm(pack, { ...engagement, id }),
  };
}

/**
 * source is passed on to ProgressSteps, which writes saved steps back into it; the rest of the tab
 * reads from pack alone.
 */
export function OverviewTab({ pack, source }: TabProps & { source: Resource<MatterPack | undefined> }) {
  // Lists that are absent from the pack count as empty, so their cards show the empty text.
  const { engagements = [], assignments = [], ethicalWalls = [] } = pack;
  // Covers the team and wall cards. Engagements have a permission of their own, engagements.write,
  // so a user may be able to change one group and not the other.
  const mayChange = may('matters.write');
  // In the engagement rows below, the amount is added to the fee model only if the role may see
  // money and the amount is neither missing nor 0. Other users still see the fee model, status and
  // notes.
  return (
    <Grid columns="main-side" align="start">
      <Stack>
        <Identity pack={pack} />
        <ProgressSteps matter={pack.detail} source={source} />
      </Stack>
      <Stack>
        <Summary
          title={lang('Case team', 'Timu ya shauri')}
          empty={lang('Nobody is assigned yet.', 'Bado hakuna aliyepangiwa.')}
          add={mayChange && formAction(lang('Assign staff', 'Panga mfanyakazi'), 'assignment', pack)}
          rows={assignments.map((assignment) => ({
            title: personLabel(assignment.userId),
            badge: staffRoles.look(assignment.role),
            action: mayChange && unassignAction(assignment),
          }))}
        />
        <Summary
          title={lang('Engagement', 'Mkataba wa ada')}
          empty={lang('No engagement recorded yet.', 'Bado hakuna mkataba wa ada.')}
          add={
            engagements.length > 0 &&
            may('engagements.write') &&
            formAction(lang('Add engagement', 'Ongeza mkataba wa ada'), 'engagement', pack)
          }
          rows={engagements.map((engagement) => ({
            title: dotted(
              feeModels.label(engagement.feeModel),
              canSeeMoney(roleView.value) &&
                Boolean(engagement.retainerAmountTzs) &&
                formatMoney(engagement.retainerAmountTzs),
            ),
            detail: dotted(engagement.documentRef, shownName(engagement.notes)),
            badge: engagementStatuses.look(engagement.status),
            action: editEngagement(pack, engagement),
          }))}
        />
        <Summary
          title={lang('Ethical wall', 'Kizuizi cha taarifa')}
          empty={lang('Everyone in the firm can see this case.', 'Kila mtu katika kampuni anaweza kuona shauri hili.')}
          add={mayChange && formAction(lang('Deny access', 'Zuia ufikiaji'), 'ethical-wall', pack)}
          rows={ethicalWalls.map((wall) => ({
            title: personLabel(wall.userId),
            detail: shownName(wall.reason),
            action: mayChange && liftAction(wall),
          }))}
        />
      </Stack>
    </Grid>
  );
}

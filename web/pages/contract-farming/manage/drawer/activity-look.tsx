/*
 * Turns one farm activity into what the record drawer shows: a name, a payment badge, actions and
 * tabs. activityLook puts these together and leaves the first tab to Overview, which draws on two
 * sources: the stored activity for fields such as paidBy and input, and the row from activityRow
 * for status, date, cost and worker. A notice stands above the facts while an approval request for
 * the activity is pending. The photos tab is there only when the activity has images.
 */
import { activityRow, flowOf } from '#contract/farming/manage/activity-flow.ts';
import type { FarmIndex } from '#contract/farming/manage/farm-index.ts';
import type { Activity } from '#contract/farming/manage/farm-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { costKindLabel } from '#features/financial-data/cost-kinds.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import type { RecordLook } from '#ui/overlay/record-drawer.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { logWorkAction } from '../../labour/open.ts';
import { mayWork } from '../../oversight/rights.ts';
import { paymentMethods } from '../../scheme/scheme-terms.ts';
import { activityActions } from '../actions.ts';
import { setActivityStatus } from '../activities/activity-changes.ts';
import { PhotoGrid } from '../activities/activity-photos.tsx';
import { quantityText } from '../activities/flow-list.tsx';
import { postingLook } from '../money/money-columns.ts';
import { practiceText } from '../practice-text.ts';
import { activityStatuses, dayLabel, FARM_WORDS, paymentStates } from '../terms.ts';
import { FlowTable, type Jump } from './entity-lists.tsx';

/**
 * Looks for the first pending request whose entityId is this activity. Only paid_activity_edit
 * gets the text about a change; any other type reads as a payment request.
 */
function WaitingNotice({ index, id }: { index: FarmIndex; id: string }) {
  const request = index.blob.approvalRequests.find(({ entityId, status }) => entityId === id && status === 'pending');
  if (!request) return null;
  return (
    <Notice tone="warning">
      {request.type === 'paid_activity_edit'
        ? lang('A change to this activity is waiting for approval.', 'Badiliko la shughuli hii linasubiri idhini.')
        : lang('Payment has been requested and is waiting for approval.', 'Malipo yameombwa na yanasubiri idhini.')}
    </Notice>
  );
}

/**
 * Status shows exactly once: as a switch for those who may work, as a plain fact for the rest.
 * Conditions leave false, 0 or undefined in the facts list, so an input or labour cost of 0 gets
 * no line, while the total cost is shown even at 0. The crop calendar tests for undefined instead,
 * so day 0 still gets its label.
 */
function Overview({ index, activity, jump }: { index: FarmIndex; activity: Activity; jump: Jump }) {
  const { id, paid, inputCost, labourCost } = activity;
  const row = activityRow(index, activity);
  // Keeps only the rows that come from a work log entry, because the activity's own row would
  // repeat the facts above the table.
  const logged = flowOf(index, { kind: 'activity', id }).filter(({ entry }) => entry);
  return (
    <>
      <WaitingNotice index={index} id={id} />
      {mayWork() && (
        <Row>
          <Segmented<string>
            label={WORDS.status()}
            options={activityStatuses.options()}
            value={row.status}
            onChange={(status) => setActivityStatus(id, status)}
          />
        </Row>
      )}
      <Facts
        facts={[
          !mayWork() && { label: WORDS.status(), value: activityStatuses.label(row.status) },
          { label: FARM_WORDS.kind(), value: costKindLabel(row.kind) },
          { label: WORDS.date(), value: row.date && formatCalendarDate(row.date) },
          {
            label: lang('Crop calendar', 'Kalenda ya zao'),
            value: activity.day === undefined ? '' : dayLabel(row.day),
          },
          { label: FARM_WORDS.input(), value: dotted(practiceText(activity.input), quantityText(row)) },
          { label: FARM_WORDS.worker(), value: row.who },
          {
            label: FARM_WORDS.payment(),
            value: dotted(
              paymentStates.label(paid ? 'paid' : 'unpaid'),
              activity.paidBy && paymentMethods.label(activity.paidBy),
            ),
          },
          inputCost && { label: lang('Input cost', 'Gharama ya pembejeo'), value: formatMoney(inputCost) },
          labourCost && { label: lang('Labour cost', 'Gharama ya kazi'), value: formatMoney(labourCost) },
          { label: lang('Total cost', 'Gharama yote'), value: formatMoney(row.cost), strong: true },
          paid && row.cost > 0 && { label: FARM_WORDS.accounting(), value: postingLook(activity).label },
        ]}
      />
      {logged.length > 0 && <FlowTable rows={logged} jump={jump} />}
    </>
  );
}

export function activityLook(index: FarmIndex, activity: Activity, jump: Jump): RecordLook {
  const { action, paid } = activity;
  const images = activity.images ?? [];
  // The log-work action goes in at index 3, behind the first three that activityActions returns,
  // or at the end if there are fewer. Its place therefore depends on the order of that list.
  // toSpliced works on a copy and leaves the list it is called on unchanged.
  return {
    name: practiceText(action) || FARM_WORDS.activity(),
    badge: paymentStates.look(paid ? 'paid' : 'unpaid'),
    actions: [...activityActions(activity, { fromList: false })].toSpliced(
      3,
      0,
      logWorkAction({ activityId: activity.id }),
    ),
    tabs: [
      { id: 'overview', label: WORDS.overview(), content: <Overview index={index} activity={activity} jump={jump} /> },
      images.length > 0 && {
        id: 'photos',
        label: lang('Photos', 'Picha'),
        count: images.length,
        content: <PhotoGrid images={images} />,
      },
    ],
  };
}

/*
 * Lays out activities as a table, for one case or for the whole firm. `inCase` makes the
 * difference: inside a case file the client column and the search are left out, as the rows share
 * one case. The source, the empty text and the filters pass straight through to `RecordList`, and
 * a click on a row opens that activity by its id.
 */
import type { Activity } from '#contract/attorneys/case-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList, type RecordListProps } from '#ui/table/record-list.tsx';
import { onPortal } from '../case-file/case-actions.tsx';
import { shownName } from '../labels/human-label.ts';
import { clientLabel } from '../labels/record-names.ts';
import { activityKinds } from '../labels/terms.ts';
import { activityTime, loggerOf, openActivity } from './activity-data.ts';

/**
 * An entry without the flag counts as internal, the same as one where it is false.
 */
export function visibilityOf({ clientVisible }: Activity): BadgeLook {
  return clientVisible ? { label: onPortal(), tone: 'success' } : { label: lang('Internal', 'Ya ndani') };
}

export function ActivityTable({
  inCase,
  ...list
}: Pick<RecordListProps<Activity>, 'source' | 'empty' | 'filters'> & { inCase?: boolean }) {
  return (
    <RecordList<Activity>
      {...list}
      rowKey={(activity) => activity.activityId}
      search={inCase ? false : undefined}
      columns={[
        textColumn(lang('Activity', 'Shughuli'), (activity) => shownName(activity.purpose), {
          strong: true,
          // The check on `kind` keeps an activity without one from reaching the label lookup; its
          // location can still be shown.
          detail: ({ kind, location }) => dotted(kind && activityKinds.label(kind), location),
        }),
        !inCase &&
          textColumn(lang('Client', 'Mteja'), (activity) => clientLabel(activity.clientId), {
            phone: 'wide',
            detail: (activity) => activity.matterNo,
          }),
        dateColumn(lang('When', 'Lini'), activityTime, { withTime: true, phone: 'double' }),
        textColumn(lang('Logged by', 'Aliyerekodi'), loggerOf),
        badgeColumn(lang('Visibility', 'Mwonekano'), visibilityOf),
      ]}
      onRowClick={(activity) => openActivity(activity.activityId)}
    />
  );
}

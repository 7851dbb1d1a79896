import { Lock } from 'lucide-preact';
import { detailText, isLockedType, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { rightToRecord } from '#contract/manufacturing/factory-roles.ts';
import { ORDER_KEY } from '#contract/manufacturing/order.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { present } from '#ui/present.ts';
import { Row as Inline } from '#ui/screen/layout.tsx';
import type { Column } from '#ui/table/columns.tsx';
import { RecordList, type RecordListProps } from '#ui/table/record-list.tsx';
import { orders } from '../factory/factory-data.ts';
import { isOpen } from '../factory/orders/order-terms.ts';
import { mayOpen } from '../forms/open-flow.ts';
import { cancelledTargets, idOf, isAction, pendingByTarget, policy, register, type Target } from './register.ts';

const forms = () => import('./correction-forms.tsx');

/** Once its order is closed, the changes that made it what it was stay as they are. */
function isOfClosedOrder({ actionType, details }: ManufacturingAction): boolean {
  if (actionType !== 'order-update') return false;
  const order = orders.data?.find(({ orderNumber }) => orderNumber === detailText(details, ORDER_KEY));
  return order !== undefined && !isOpen(order);
}

/** Why a record offers no correction, if that is so. */
function markOf(target: Target) {
  const pending = pendingByTarget.value.get(idOf(target));
  if (pending) {
    return (
      <Badge tone="warning" title={pending.reason}>
        {pending.changeKind === 'void'
          ? lang('Cancel pending', 'Kufuta kunasubiri')
          : lang('Change pending', 'Mabadiliko yanasubiri')}
      </Badge>
    );
  }
  if (!isAction(target)) return undefined;
  if (target.voidedAt || cancelledTargets.value.has(target.actionId))
    return <Badge tone="danger">{lang('Cancelled', 'Imefutwa')}</Badge>;
  const why = lang(
    'This record is evidence of a step that happened and is corrected through that step.',
    'Rekodi hii ni ushahidi wa hatua iliyotokea; hurekebishwa kupitia hatua hiyo.',
  );
  if (isOfClosedOrder(target)) {
    const closed = lang('Its production order is closed.', 'Oda yake ya uzalishaji imefungwa.');
    return (
      <Badge icon={Lock} title={closed}>
        {lang('Locked', 'Imefungwa')}
      </Badge>
    );
  }
  return isLockedType(target.actionType) ? (
    <Badge icon={Lock} title={why}>
      {lang('Locked', 'Imefungwa')}
    </Badge>
  ) : undefined;
}

/** Whoever may not write such a record may not ask for its correction either. */
function mayCorrect(target: Target): boolean {
  const type = isAction(target) ? target.actionType : 'production-order';
  return policy.value.canRequest && (!rightToRecord(type) || mayOpen(type));
}

/** Edit and Cancel, for a row or a drawer. */
export function correctionActions(target: Target): Action[] {
  if (markOf(target) || !mayCorrect(target)) return [];
  return [
    {
      label: WORDS.edit(),
      hint: lang('Fix a mistake on this record', 'Rekebisha kosa kwenye rekodi hii'),
      run: async () => (await forDialog(forms()))?.openRecordEdit(target),
    },
    {
      label: lang('Cancel', 'Futa'),
      hint: lang('Cancel this record', 'Futa rekodi hii'),
      danger: true,
      run: async () => (await forDialog(forms()))?.openRecordVoid(target),
    },
  ];
}

interface CorrectableListProps<Row> extends RecordListProps<Row> {
  /** The record behind a row. Nothing for a row that cannot be corrected. */
  target: (row: Row) => Target | undefined;
}

/** A list whose rows offer Edit and Cancel after their own actions, or say why they do not. */
export function CorrectableList<Row>({ target, columns, rowActions, ...list }: CorrectableListProps<Row>) {
  useFresh(register, 30_000);

  const marked = (column: Column<Row>): Column<Row> => ({
    ...column,
    cell(row, index) {
      const record = target(row);
      const mark = record && markOf(record);
      return mark ? (
        <Inline>
          {column.cell(row, index)}
          {mark}
        </Inline>
      ) : (
        column.cell(row, index)
      );
    },
  });

  return (
    <RecordList<Row>
      {...list}
      columns={present(columns).map((column, place) => (place === 0 ? marked(column) : column))}
      rowActions={(row) => {
        const record = target(row);
        return [...(rowActions?.(row) ?? []), ...(record ? correctionActions(record) : [])];
      }}
    />
  );
}

/** The same, for rows that are the records themselves. */
export function ActionList(list: Omit<RecordListProps<ManufacturingAction>, 'rowKey'>) {
  return (
    <CorrectableList<ManufacturingAction> {...list} rowKey={({ actionId }) => actionId} target={(action) => action} />
  );
}

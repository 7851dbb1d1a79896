import { type ReadonlySignal, useSignal } from '@preact/signals';
import { useCallback, useMemo } from 'preact/hooks';
import { isLate, matchesStatusFilter, shownStatus } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { sectionQuery } from '#core/page-navigation.ts';
import type { Resource } from '#core/requests/resource.ts';
import { statusFilter, type ListFilter } from '#ui/table/list-filters.ts';
import { RecordList, type RecordListProps } from '#ui/table/record-list.tsx';
import { isCashierHere } from '../frame/cashier-view.ts';
import { documentPeriod } from '../timeframe/list-period.tsx';
import { activeRange } from '../timeframe/timeframe.ts';
import { bulkActions, type BulkRules, countedNoun } from './bulk-actions.ts';
import { statusBadge } from './document-labels.ts';

type ListLook = Omit<RecordListProps<AccountingDocument>, 'rowKey' | 'filterKey' | 'bulkActions' | 'bulkLabel'>;

interface DocumentListProps extends ListLook, BulkRules {
  /** All of them with their lines, which a search looks through too. Read once somebody searches. */
  searched?: Resource<AccountingDocument[]>;
  /** The statuses that the list can be narrowed to, as codes or with words of their own. */
  statuses?: readonly (string | { value: string; label: string })[];
  /** Shows them side by side, in place of a select. */
  statusTabs?: boolean;
  /** False where the member may neither void nor delete. */
  canRemove?: boolean;
}

/** What a search looks through. The total is found with or without its commas. */
export function documentSearchText(document: AccountingDocument): string {
  const { referenceNumber, customerName, customerId, subject, notes, orderNumber, issueDate, totalAmount } = document;
  const { customerPhone, customerEmail, salesPersonName, fiscalReceiptNumber, currencyCode, lines } = document;
  const descriptions = lines.map((line) => line.description);
  return [
    referenceNumber,
    customerName,
    customerId,
    subject,
    notes,
    orderNumber,
    issueDate,
    totalAmount,
    formatNumber(totalAmount),
    customerPhone,
    customerEmail,
    salesPersonName,
    fiscalReceiptNumber,
    currencyCode,
    ...descriptions,
  ].join(' ');
}

/** The lines of a short list are searched here, and of a long one by the server. */
function useSearchedLines(
  source: ListLook['source'],
  searched: DocumentListProps['searched'],
  query: ReadonlySignal<string>,
  searchText: NonNullable<ListLook['searchText']>,
): typeof searchText {
  const inHand = 'newest' in source && !('show' in source.current) ? source.current.data : undefined;
  const lacksLines = inHand?.every(({ lines }) => lines.length === 0) && inHand.length > 0;
  const documents = searched && lacksLines && query.value.trim() !== '' ? searched.data : undefined;
  return useMemo(() => {
    if (!documents) return searchText;
    const lines = new Map(documents.map((document) => [document.invoiceId, document.lines]));
    return (document) => searchText({ ...document, lines: lines.get(document.invoiceId) ?? [] });
  }, [documents, searchText]);
}

/** The list of every kind of document: status filter, timeframe, search, and bulk void and trash. */
export function DocumentList({
  statuses = [],
  statusTabs,
  filters = [],
  filter,
  rowActions,
  searched,
  canRemove = !isCashierHere(),
  searchText = documentSearchText,
  ...list
}: DocumentListProps) {
  const query = useSignal(sectionQuery.value.get('search') ?? '');
  const textOf = useSearchedLines(list.source, searched, query, searchText);
  const openActions = useCallback(
    (document: AccountingDocument) => (document.isConfidential ? [] : (rowActions?.(document) ?? [])),
    [rowActions],
  );
  const status = useSignal(sectionQuery.value.get('status') ?? '');
  const byStatus: ListFilter<AccountingDocument> = {
    ...statusFilter(
      statuses.map((choice) =>
        typeof choice === 'string' ? { value: choice, label: statusBadge(choice).label } : choice,
      ),
    ),
    ...(statusTabs && { tabs: true, all: lang('All', 'Zote') }),
    name: 'status',
    chosen: status,
    matches: (document, choice) =>
      choice === 'overdue' ? isLate(document, today()) : matchesStatusFilter(shownStatus(document), choice),
  };

  function isShown(document: AccountingDocument) {
    // Even "All" leaves the voided out.
    const isHidden = status.value === '' && (list.isVoided?.(document) || !matchesStatusFilter(document.status, ''));
    return !isHidden && (filter?.(document) ?? true);
  }

  return (
    <RecordList<AccountingDocument>
      failed={lang('Could not load data — check your connection.', 'Imeshindwa kupakia data — angalia mtandao wako.')}
      rowKind={(document) => document.status === 'voided' && 'muted'}
      {...list}
      query={query}
      searchText={textOf}
      rowKey={(document) => document.invoiceId}
      canSelect={(document) => !document.isConfidential}
      rowActions={rowActions && openActions}
      filter={isShown}
      period={documentPeriod}
      filterKey={[activeRange.value?.start, activeRange.value?.end].join()}
      filters={[statuses.length > 0 && byStatus, ...filters]}
      bulkLabel={(ticked) =>
        lang(
          `${countedNoun(ticked.length, list.nouns)} selected`,
          `Zimechaguliwa: ${countedNoun(ticked.length, list.nouns)}`,
        )
      }
      bulkActions={canRemove ? (ticked, untick) => bulkActions(ticked, untick, list) : undefined}
    />
  );
}

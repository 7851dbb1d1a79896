/*
 * Lists reports and forms as rows that can be viewed, exported or printed. ReportItem and
 * FormsGallery each turn a registry entry into the same kind of row, giving it a title, a
 * permission and a function that runs it for a chosen action. The row knows no more than that. An
 * optional context goes along to the run, so a list shown for a client or loan can pass on the id
 * it already has.
 */
import { Lock } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { groupsOf, say } from '../catalogue/builders.ts';
import type { RegisteredReport } from '../catalogue/registry.ts';
import type { FormDescriptor } from '../forms/form-parts.tsx';
import { FORM_REGISTRY } from '../forms/registry.ts';
import { runForm } from '../forms/run-form.ts';
import type { OutputAction } from '../preview.tsx';
import { mayOpenCategory } from '../report-access.ts';
import { type RunContext, runDescriptor } from '../run-report.ts';

export const noAccess = () => lang('No access', 'Huna ruhusa');

interface OutputItemProps {
  title: string;
  detail?: string;
  isAllowed: boolean;
  /**
   * Set for reports; forms leave it out and so get no Excel button.
   */
  hasExcel?: boolean;
  run: (action: OutputAction) => Promise<void>;
}

/** A report or a form: the row opens its preview, and its buttons go straight to a file or to paper. */
function OutputItem({ title, detail, isAllowed, hasExcel, run }: OutputItemProps) {
  // Without permission the row has neither a click handler nor buttons, just the lock. For
  // reports, runDescriptor checks the permission again when it runs.
  if (!isAllowed) return <Item title={title} detail={detail} trailing={<Badge icon={Lock}>{noAccess()}</Badge>} />;
  // Without hasExcel the second entry is not an action but a falsy value, which ActionButtons has
  // to accept.
  const actions = [
    { label: lang('View', 'Tazama'), run: () => run('preview') },
    hasExcel && { label: 'Excel', run: () => run('excel') },
    { label: 'PDF', run: () => run('pdf') },
    { label: WORDS.print(), run: () => run('print') },
  ];
  // The phone layout asks for 0 inline; elsewhere undefined leaves the choice to ActionButtons.
  const buttons = <ActionButtons actions={actions} variant="ghost" inline={isPhoneLayout.value ? 0 : undefined} />;
  return <Item title={title} detail={detail} trailing={buttons} onClick={() => run('preview')} />;
}

/**
 * Permission goes by the category of the report itself, unlike forms, which share one.
 */
export function ReportItem({ report, context }: { report: RegisteredReport; context?: RunContext }) {
  return (
    <OutputItem
      title={say(report.title)}
      detail={say(report.description)}
      isAllowed={mayOpenCategory(report.category)}
      hasExcel
      run={(action) => runDescriptor(report, action, context)}
    />
  );
}

const formGroups = vocabulary<FormDescriptor['category']>({
  customer: ['Client Forms', 'Fomu za Mteja'],
  loan: ['Loan Forms', 'Fomu za Mkopo'],
  guarantor: ['Guarantor Forms', 'Fomu za Mdhamini'],
  collateral: ['Collateral Forms', 'Fomu za Dhamana'],
  bank: ['Bank / Standing-Order Forms', 'Fomu za Benki'],
});

/** `wanted` is a search text in lower case. */
export function FormsGallery({ wanted = '', context }: { wanted?: string; context?: RunContext }) {
  // Titles are searched in the language on screen. They are lowered here, so a search text with a
  // capital would find nothing; an empty one matches every form. Filtering comes before grouping,
  // so a category without a match gets no card.
  const forms = FORM_REGISTRY.filter(({ title }) => say(title).toLowerCase().includes(wanted));
  if (forms.length === 0) return <EmptyState>{lang('No forms.', 'Hakuna fomu.')}</EmptyState>;
  const description = lang(
    'Filled & signed PDF — auto-populated from records.',
    'Fomu iliyojazwa — kwa rekodi za mteja.',
  );
  // The form's category picks its card, while access to each row depends on the single category
  // 'forms'.
  return (
    <Stack>
      {groupsOf(forms, ({ category }) => category).map(({ key, rows }) => (
        <Card key={key} title={formGroups.label(key)} description={description} flush>
          <ItemList>
            {rows.map(({ id, title }) => (
              <OutputItem
                key={id}
                title={say(title)}
                isAllowed={mayOpenCategory('forms')}
                run={(action) => runForm(id, action, context)}
              />
            ))}
          </ItemList>
        </Card>
      ))}
    </Stack>
  );
}

import { Lock } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { ActionButtons } from '#ui/action-buttons.tsx';
import { Badge } from '#ui/badge.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Item } from '#ui/item-list.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { say } from '../catalogue/builders.ts';
import type { RegisteredReport } from '../catalogue/registry.ts';
import type { OutputAction } from '../preview.tsx';
import { mayOpenCategory } from '../report-access.ts';
import { type RunContext, runDescriptor } from '../run-report.ts';

export const noAccess = () => lang('No access', 'Huna ruhusa');

interface OutputItemProps {
  title: string;
  detail?: string;
  isAllowed: boolean;
  hasExcel?: boolean;
  run: (action: OutputAction) => Promise<void>;
}

/** A report or a form: the row opens its preview, and its buttons go straight to a file or to paper. */
export function OutputItem({ title, detail, isAllowed, hasExcel, run }: OutputItemProps) {
  if (!isAllowed) return <Item title={title} detail={detail} trailing={<Badge icon={Lock}>{noAccess()}</Badge>} />;
  const actions = [
    { label: lang('View', 'Tazama'), run: () => run('preview') },
    hasExcel && { label: 'Excel', run: () => run('excel') },
    { label: 'PDF', run: () => run('pdf') },
    { label: WORDS.print(), run: () => run('print') },
  ];
  const buttons = <ActionButtons actions={actions} variant="ghost" inline={isPhoneLayout.value ? 0 : undefined} />;
  return <Item title={title} detail={detail} trailing={buttons} onClick={() => run('preview')} />;
}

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

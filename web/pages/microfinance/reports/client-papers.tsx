/*
 * Shows the reports and forms that concern a single client, either as a page section or as a
 * dialog holding the forms alone. Both ways in hand on just the client's id, so a paper that is
 * about one loan is not told here which loan is meant.
 */
import { type Client, clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { ItemList } from '#ui/display/item-list.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { REPORT_REGISTRY } from './catalogue/registry.ts';
import { FormsGallery, ReportItem } from './workspace/report-items.tsx';

/** Every report and form that is about one client, or one of their loans. */
export function ClientPapers({ clientId }: { clientId: string }) {
  // Loan reports stay in beside the client ones; an entry with another requirement, or with none,
  // is left out.
  const reports = REPORT_REGISTRY.filter(({ requires }) => requires === 'client' || requires === 'loan');
  return (
    <Stack>
      <Card title={WORDS.reports()} flush>
        <ItemList>
          {reports.map((report) => (
            <ReportItem key={report.id} report={report} context={{ clientId }} />
          ))}
        </ItemList>
      </Card>
      <FormsGallery context={{ clientId }} />
    </Stack>
  );
}

/**
 * Returns at once and drops what openDialog gives back.
 */
export function openPrintForms(client: Client): void {
  void openDialog(() => (
    <Dialog title={lang('Print forms', 'Chapisha fomu')} description={clientDisplayName(client)} size="large">
      <FormsGallery context={{ clientId: client.clientId }} />
    </Dialog>
  ));
}

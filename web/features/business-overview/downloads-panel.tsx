import { Download, FileSpreadsheet } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { present } from '#ui/present.ts';
import type { OverviewProps } from './overview-sources.ts';

export type DownloadType = 'profit-loss' | 'balance-sheet' | 'invoices' | 'inventory' | 'payroll' | 'tra-compliance';

export interface DownloadProps extends OverviewProps {
  onDownload: (type: DownloadType) => unknown;
}

export function DownloadsPanel({ sources, onDownload }: DownloadProps) {
  const reports = present<{ type: DownloadType; title: string }>([
    { type: 'profit-loss', title: lang('Profit & Loss', 'Faida na Hasara') },
    { type: 'balance-sheet', title: lang('Balance Sheet', 'Mizania') },
    { type: 'invoices', title: lang('Invoices', 'Ankara') },
    sources.stock && { type: 'inventory', title: lang('Inventory', 'Stoki') },
    sources.employees && { type: 'payroll', title: lang('Payroll runs', 'Malipo ya mishahara') },
    sources.receipts && {
      type: 'tra-compliance',
      title: lang('TRA compliance', 'Uzingatiaji wa sheria za kodi (TRA)'),
    },
  ]);
  return (
    <Card flush id="dash-atab-export">
      <ItemList>
        {reports.map(({ type, title }) => (
          <Item
            key={type}
            leading={<IconBox icon={FileSpreadsheet} />}
            title={title}
            trailing={
              <Button size="small" icon={Download} onClick={() => onDownload(type)}>
                {WORDS.download()}
              </Button>
            }
          />
        ))}
      </ItemList>
    </Card>
  );
}

import { Download, Upload } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { canViewReports } from '#features/report-access.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import type { ScreenAction } from '#ui/screen/screen-actions.tsx';
import { isCashierHere } from '../frame/cashier-view.ts';
import type { BookKey } from './books.ts';

/** Import and Export, for the head of a list. */
export function bookActions(book: BookKey): OptionalItems<ScreenAction> {
  const exportAs = (format: 'xlsx' | 'csv') => async () => (await import('./export-book.ts')).exportBook(book, format);
  return [
    !isCashierHere() && {
      label: WORDS.import(),
      icon: Upload,
      hint: lang('Upload an Excel or CSV file', 'Pakia faili la Excel au CSV'),
      run: async () => (await forDialog(import('./import-book.ts')))?.openImport(book),
    },
    canViewReports('finance') && {
      label: WORDS.export(),
      icon: Download,
      actions: [
        { label: lang('Download everything as Excel', 'Pakua vyote kama Excel'), run: exportAs('xlsx') },
        { label: lang('Download everything as CSV', 'Pakua vyote kama CSV'), run: exportAs('csv') },
      ],
    },
  ];
}

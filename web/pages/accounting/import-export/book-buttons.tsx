import { Download, Upload } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { canViewReports } from '#features/report-access.ts';
import { Button, IconButton } from '#ui/button.tsx';
import { Menu } from '#ui/menu.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import type { BookKey } from './books.ts';

/** Import and Export, for the head of a list. */
export function BookButtons({ book }: { book: BookKey }) {
  const exportAs = (format: 'xlsx' | 'csv') => async () => (await import('./export-book.ts')).exportBook(book, format);
  const openImport = async () => (await import('./import-book.ts')).openImport(book);
  const importLabel = lang('Import', 'Ingiza');
  return (
    <>
      {isPhoneLayout.value ? (
        <IconButton variant="secondary" icon={Upload} label={importLabel} onClick={openImport} />
      ) : (
        <Button
          icon={Upload}
          title={lang('Upload an Excel or CSV file', 'Pakia faili la Excel au CSV')}
          onClick={openImport}
        >
          {importLabel}
        </Button>
      )}
      {canViewReports('finance') && (
        <Menu
          variant="secondary"
          icon={Download}
          iconOnly={isPhoneLayout.value}
          label={lang('Export', 'Hamisha')}
          actions={[
            { label: lang('Download everything as Excel', 'Pakua vyote kama Excel'), run: exportAs('xlsx') },
            { label: lang('Download everything as CSV', 'Pakua vyote kama CSV'), run: exportAs('csv') },
          ]}
        />
      )}
    </>
  );
}

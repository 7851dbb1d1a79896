import { lang } from '#core/language.ts';
import { DropZone } from '#ui/form/files/drop-zone.tsx';

interface ImportFileZoneProps {
  onFile: (file: File) => unknown;
  large?: boolean;
  disabled?: boolean;
}

export function ImportFileZone({ onFile, large, disabled }: ImportFileZoneProps) {
  return (
    <DropZone
      id="vdtDrop"
      large={large}
      input={{ id: 'vdtFile', disabled }}
      accept=".xlsx,.xls,.csv,text/csv"
      title={lang('Drop your Excel or CSV file here', 'Dondosha faili lako la Excel au CSV hapa')}
      note={lang('or click to choose · .xlsx, .xls, .csv', 'au bofya kuchagua · .xlsx, .xls, .csv')}
      onFiles={([file]) => file && onFile(file)}
    />
  );
}

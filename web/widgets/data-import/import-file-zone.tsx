import { lang } from '#core/language.ts';
import { DropZone } from '#ui/form/files/drop-zone.tsx';

interface ImportFileZoneProps {
  onFile: (file: File) => unknown;
  /** The name of the file that is kept until another one is chosen. */
  chosen?: string | undefined;
  large?: boolean;
  disabled?: boolean;
}

export function ImportFileZone({ onFile, chosen, large, disabled }: ImportFileZoneProps) {
  return (
    <DropZone
      id="vdtDrop"
      large={large}
      input={{ id: 'vdtFile', disabled }}
      accept=".xlsx,.xls,.csv,text/csv"
      title={chosen ?? lang('Drop your Excel or CSV file here', 'Dondosha faili lako la Excel au CSV hapa')}
      note={
        chosen
          ? lang('Drop another file here, or click to choose one', 'Dondosha faili jingine hapa, au bofya kuchagua')
          : lang('or click to choose · .xlsx, .xls, .csv', 'au bofya kuchagua · .xlsx, .xls, .csv')
      }
      onFiles={([file]) => file && onFile(file)}
    />
  );
}

/*
 * Offers a sample file to fill in: either the import's own, or one made from the template as Excel
 * or CSV.
 */
import { Download } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { downloadTemplate, type Template } from './template.ts';

interface TemplateButtonsProps {
  template: Template;
  /** Saves an import's own sample instead. */
  downloadSample?: (() => unknown) | undefined;
}

export function TemplateButtons({ template, downloadSample }: TemplateButtonsProps) {
  // An import's own sample replaces both template buttons, so the template is not used in this
  // case.
  if (downloadSample)
    return (
      <Row>
        <Button size="small" icon={Download} onClick={() => downloadSample()}>
          {lang('Download the sample', 'Pakua sampuli')}
        </Button>
      </Row>
    );
  // Both buttons pass the same template, and only the format differs, so the two samples start
  // from one definition.
  return (
    <Row>
      <span class="muted">{lang('Not sure of the format?', 'Huna uhakika wa muundo?')}</span>
      <Button id="vdtTplXlsx" size="small" icon={Download} onClick={() => downloadTemplate(template, 'xlsx')}>
        {lang('Download sample (Excel)', 'Pakua mfano (Excel)')}
      </Button>
      <Button id="vdtTplCsv" size="small" onClick={() => downloadTemplate(template, 'csv')}>
        {lang('Sample (CSV)', 'Mfano (CSV)')}
      </Button>
    </Row>
  );
}

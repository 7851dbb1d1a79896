/*
 * Builds the page's extra menu: a PDF export once there is data, and an install entry unless the
 * app is installed already. The export code is imported when it is asked for, and its failures end
 * as toasts. installKind decides both the hint in the install entry and what choosing it does.
 */
import { Download, MonitorDown } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { installKind } from '#core/web-app/install.ts';
import { PdfEngineError } from '#documents/pdf/pdf-engine.ts';
import { offerInstall, showInstallHelp } from '#shell/surface/install-offer.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { ActionGroup } from '#ui/screen/screen-actions.tsx';
import type { Dashboard } from './pos-data.ts';

function installWay(): string {
  const kind = installKind();
  if (kind === 'ios-share') return lang('Safari → Add to Home Screen', 'Safari → Ongeza kwenye Skrini ya Mwanzo');
  if (kind === 'mac-safari') return lang('Safari → Add to Dock', 'Safari → Ongeza kwenye Dock');
  return kind === 'prompt'
    ? lang('Install from browser', 'Sakinisha kutoka kivinjari')
    : lang('Install from browser menu', 'Sakinisha kutoka menyu ya kivinjari');
}

/**
 * An unsupported browser gets the iOS sharing instructions in place of an install offer.
 */
const install = () => (installKind() === 'unsupported' ? showInstallHelp('ios-share', 'pos') : offerInstall('pos'));

async function exportPdf(data: Dashboard): Promise<void> {
  const noEngine = lang('Could not load the PDF engine', 'Imeshindwa kupakia kitengeneza PDF');
  const noPdf = lang('Could not make the PDF.', 'Imeshindwa kutengeneza PDF.');
  // A failed import becomes undefined here, so it is told apart from a failure while the report is
  // being made.
  const report = await import('../export/report-pdf.tsx').catch(() => undefined);
  if (!report) return toast(noEngine, 'error');
  // A PdfEngineError gets the same words as the failed import above, and any other error is put
  // down to making the PDF.
  await report
    .saveReportPdf(data)
    .catch((error: unknown) => toast(error instanceof PdfEngineError ? noEngine : noPdf, 'error'));
}

/**
 * An entry that does not apply stays in the list as undefined or false and is not filtered out
 * here.
 */
export function pageMenu(data: Dashboard | undefined): ActionGroup {
  return {
    label: lang('More', 'Zaidi'),
    actions: [
      data && { label: lang('Export PDF', 'Hamisha PDF'), icon: Download, run: () => exportPdf(data) },
      installKind() !== 'installed' && {
        label: `${lang('Install on this device', 'Sakinisha kwenye kifaa hiki')} (${installWay()})`,
        icon: MonitorDown,
        run: install,
      },
    ],
  };
}

/*
 * Shows a dialog while a PDF is made and hands the caller the means to move its bar, ask whether
 * it is over and close it. The label and percentage live in a signal, so writing to it redraws the
 * dialog. When the dialog's outcome settles, one flag is set and both timers stop; the capture
 * loop reads that flag after drawing each page.
 */
import { signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Progress } from '#ui/feedback/progress.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { mountDialog } from '#ui/overlay/open-dialog.tsx';

const SLOW_AFTER_MS = 30_000;
const STUCK_AFTER_MS = 120_000;

/** Covers the page while a PDF is made. Dismissing it cancels the work, and so does a page that never comes. */
export function showPdfProgress(title = lang('Generating PDF…', 'Inatengeneza PDF…')) {
  const step = signal({ label: lang('Starting…', 'Inaanza…'), percent: 0 });
  const isSlow = signal(false);
  // Runs from the start of the whole job and no page restarts it.
  const slowTimer = setTimeout(() => (isSlow.value = true), SLOW_AFTER_MS);
  let isOver = false;

  const dialog = mountDialog(() => (
    <Dialog
      size="small"
      title={title}
      closesOutside={false}
      closeLabel={WORDS.cancel()}
      footer={<CancelButton urgent={isSlow.value} />}
    >
      <Progress label={step.value.label} value={step.value.percent} detail={`${step.value.percent}%`} />
      <p class="muted">
        {isSlow.value
          ? lang(
              'Still working… If it stays stuck, click Cancel to dismiss.',
              'Bado inafanya kazi… Ikikwama, bofya Ghairi kufunga.',
            )
          : lang(
              'Tip: keep this tab visible — background tabs render slower.',
              'Kidokezo: weka ukurasa huu mbele — vichupo vya nyuma ni vya polepole.',
            )}
      </p>
    </Dialog>
  ));
  // The first wait covers loading the engine and laying out the sheets; each page then gets a full
  // wait of its own.
  const watch = () => setTimeout(() => dialog.close(), STUCK_AFTER_MS);
  let watchdog = watch();
  void dialog.outcome.finally(() => {
    isOver = true;
    clearTimeout(slowTimer);
    clearTimeout(watchdog);
  });

  return {
    showPage(page: number, count: number) {
      clearTimeout(watchdog);
      // The outcome settles once, so a timer set after it would have nothing to clear it.
      if (!isOver) watchdog = watch();
      const label = lang(`Page ${page} of ${count}`, `Ukurasa ${page} kati ya ${count}`);
      // Counts finished pages only: page 3 of 4 shows 50%.
      step.value = { label, percent: Math.round(((page - 1) / count) * 100) };
    },
    isCancelled: () => isOver,
    close: () => dialog.close(),
  };
}

/*
 * Covers the app with an update dialog whose single button drives the download and the installer.
 * A required installer leads to one steps object, which then takes everything that happens:
 * presses of the button, progress events from the phone plugin and the return of the page to view.
 * What the dialog shows is read back from that object's view.
 */
import { ArrowDownToLine } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { requiredInstaller } from '#core/surface/phone-updates.ts';
import { phonePlugins } from '#core/surface/surface.ts';
import { Button } from '#ui/actions/button.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { pushOverlay } from '#ui/overlay/overlay-stack.ts';
import { createInstallerSteps, type GatePhase, type GateView } from './installer-steps.ts';
import { mountAbove } from './mount-above.ts';
import './app-cover.css';

interface GateOptions {
  id?: string;
  versions?: string;
  /** An app's own words for a phase. */
  wording?: (phase: GatePhase) => Partial<Pick<GateView, 'button' | 'note'>> | undefined;
}

function UpdateGate({
  steps,
  id,
  versions,
  wording,
}: GateOptions & { steps: ReturnType<typeof createInstallerSteps> }) {
  // The later spread wins, so wording replaces just the keys it returns: { note: 'Wait' } changes
  // the note and keeps the standard button text, and undefined changes nothing. A progress of 0
  // still draws the bar, because only undefined hides it.
  const { button, note, isDisabled, progress } = { ...steps.view.value, ...wording?.(steps.view.value.phase) };
  const title = lang('Update required', 'Sasisho linahitajika');
  return (
    <div id={id} class="app-cover" role="alertdialog" aria-modal="true" aria-label={title}>
      <ArrowDownToLine size={32} aria-hidden="true" />
      <h1>{title}</h1>
      <p>
        {lang(
          'This version of the app is too old to continue. Updating keeps your data and your sign-in.',
          'Toleo hili la programu ni la zamani mno. Ukisasisha, data zako na akaunti yako zinabaki.',
        )}
      </p>
      {versions && <strong>{versions}</strong>}
      {progress !== undefined && (
        <Progress
          label={lang('Downloading update', 'Inapakua sasisho')}
          value={progress === 'indeterminate' ? undefined : progress}
        />
      )}
      <Button variant="primary" size="large" disabled={isDisabled} onClick={() => void steps.press()}>
        {button}
      </Button>
      <p class="app-cover-note" role="status">
        {note}
      </p>
    </div>
  );
}

/** Stands in front of a phone app that is too old. Nothing takes it away again. */
export function showUpdateGate(installer: string, options: GateOptions = {}): void {
  const plugin = phonePlugins().VexlaAppUpdate;
  const steps = createInstallerSteps(installer, plugin);
  // The empty dismiss keeps the gate up when the overlay stack asks it to close.
  pushOverlay({ element: mountAbove(<UpdateGate steps={steps} {...options} />), kind: 'question', dismiss: () => {} });
  plugin?.addListener?.('downloadProgress', steps.reportProgress);
  // The installer runs outside this page, so coming back into view is the cue to let the steps
  // recover. The listener is never removed, as the gate stays too.
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) steps.recoverAfterInstaller();
  });
}

export async function enforceForceUpdate(): Promise<void> {
  const installer = await requiredInstaller();
  if (installer) showUpdateGate(installer);
}

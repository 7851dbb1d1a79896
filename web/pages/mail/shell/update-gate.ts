/*
 * Turns an UpdateOffer into the update gate on screen. The shared gate gets the installer address,
 * a version line and a function that returns the button and note for each phase.
 */
import { lang } from '#core/language.ts';
import type { GatePhase } from '#shell/surface/installer-steps.ts';
import { showUpdateGate } from '#shell/surface/update-gate.tsx';
import type { UpdateOffer } from './update-offer.ts';

function shellUpdateStatusCopy(phase: GatePhase) {
  const updateNow = lang('Update now', 'Sasisha sasa');
  const inInstaller = lang(
    'Complete the installation in the Android window. Return here if it was closed.',
    'Kamilisha usakinishaji kwenye dirisha la Android. Rudi hapa likifungwa.',
  );
  // The whole table is built on each call, so the words follow the language of that moment. The
  // working phase has no copy of its own.
  return {
    offered: { button: updateNow, note: '' },
    working: undefined,
    installer: { button: lang('Installer opened', 'Kisakinishi kimefunguliwa'), note: inInstaller },
    retry: { button: lang('Open installer again', 'Fungua kisakinishi tena'), note: inInstaller },
    permission: {
      button: lang('Continue installation', 'Endelea kusakinisha'),
      note: lang(
        'Allow Vexla Mail to install apps, then return and tap Continue.',
        'Ruhusu Vexla Mail kusakinisha programu, kisha rudi uguse Endelea.',
      ),
    },
    failed: { button: updateNow },
  }[phase];
}

export function showMailShellUpdateGate({ currentVersion, latestVersion, downloadUrl }: UpdateOffer): void {
  // The Set and the filter keep the version line tidy: 1.9.0 and 1.10.0 give both with an arrow,
  // while a forced offer of the same or an unknown version shows 1.9.0 alone.
  showUpdateGate(downloadUrl, {
    id: 'vml-shell-update',
    versions: [...new Set([currentVersion, latestVersion])].filter(Boolean).join(' → '),
    wording: shellUpdateStatusCopy,
  });
}

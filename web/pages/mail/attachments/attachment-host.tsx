/*
 * Swaps the download card for the preview sheet while a preview is set; the sheet's code loads on
 * demand, and the preview is cleared once the sheet is done.
 */
import { useComputed } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import { onDemand } from '#shell/on-demand.ts';
import { shownPreview } from './attachment-jobs.ts';
import { JobCard } from './job-card.tsx';

async function showViewer(): Promise<void> {
  const viewer = await onDemand(import('./preview-sheet.tsx'));
  // The preview may have gone while the code loaded.
  if (shownPreview.peek()) await viewer?.openPreviewSheet();
  shownPreview.value = undefined;
}

/** The download card, or the preview, which shows the card within itself. */
export function AttachmentHost() {
  const hasPreview = useComputed(() => !!shownPreview.value).value;
  useEffect(() => void (hasPreview && showViewer()), [hasPreview]);
  return hasPreview ? null : <JobCard />;
}

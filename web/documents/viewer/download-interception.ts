import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { isInMemory } from './document-targets.ts';

function isDownloadOfBytes(link: HTMLAnchorElement): boolean {
  return (
    link.hasAttribute('download') && !link.hasAttribute('data-vxdv-skip') && isInMemory(link.getAttribute('href') ?? '')
  );
}

async function saveLinkedBytes(link: HTMLAnchorElement): Promise<void> {
  const fileName = link.download || 'download';
  try {
    const response = await fetch(link.href);
    await saveFile(await response.blob(), fileName);
  } catch (error) {
    console.warn('[Vexla Doc] download failed:', String(error));
    toast(lang('Could not save this file.', 'Imeshindikana kuhifadhi faili hili.'), 'error');
  }
}

function interceptDownloadClick(event: MouseEvent): void {
  const link = event.target instanceof Element ? event.target.closest('a') : null;
  if (!link || !isDownloadOfBytes(link)) return;
  event.preventDefault();
  event.stopPropagation();
  void saveLinkedBytes(link);
}

/** In a shell a download link does nothing, so its bytes are saved the shell's way. */
export function interceptDownloads(): void {
  document.addEventListener('click', interceptDownloadClick, true);
  // A link that is clicked by a script without being in the page never reaches that listener.
  HTMLAnchorElement.prototype.click = function click(this: HTMLAnchorElement) {
    if (isDownloadOfBytes(this)) void saveLinkedBytes(this);
    else HTMLElement.prototype.click.call(this);
  };
}

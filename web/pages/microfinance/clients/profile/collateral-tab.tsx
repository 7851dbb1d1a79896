/*
 * Shows the collateral held for one client and lets the user download it as a PDF or CSV register.
 * The list and the download are separate requests, so the file is produced by the server rather
 * than from the rows on screen.
 */
import { Download } from 'lucide-preact';
import { saveFile } from '#core/files/save-file.ts';
import { lang, language } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { Menu } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { errorAndReason, lendingData } from '../../lending-data.ts';
import { CollateralCard } from '../../security/collateral-card.tsx';

async function downloadRegister(clientId: string, format: 'pdf' | 'csv') {
  toast(lang('Preparing...', 'Inaandaa...'), 'info');
  // Swahili is named explicitly; any other language leaves the parameter undefined.
  const query = { clientId, format, lang: language.value === 'sw' ? 'sw' : undefined } as const;
  const file = await lendingData.call('GET /mf/collateral/export', { query, as: 'file' });
  if (!file.ok) return toast(failureText(file, errorAndReason()), 'error');
  // The name takes the first eight characters of the id, as in `collateral-1a2b3c4d.pdf`. A
  // canceled save is no error, but it gets no success message.
  const { canceled } = await saveFile(file.data, `collateral-${clientId.slice(0, 8)}.${format}`);
  if (!canceled) toast(lang('Downloaded.', 'Imepakuliwa.'));
}

export function CollateralTab({ clientId }: { clientId: string }) {
  const query = { clientId, tenantId: tenantId() };
  const items = lendingData.useList('GET /mf/collateral', 'collateral?', { bare: true, query });
  // One menu entry per format, offered once the list has loaded with at least one item.
  const formats = (['pdf', 'csv'] as const).map((format) => ({
    label: format.toUpperCase(),
    run: () => downloadRegister(clientId, format),
  }));
  return (
    <CollateralCard source={items} holder={{ clientId }}>
      {Boolean(items.data?.length) && <Menu label={WORDS.export()} icon={Download} size="small" actions={formats} />}
    </CollateralCard>
  );
}

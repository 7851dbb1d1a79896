import type { FarmBlob } from '#contract/farming/manage/farm-records.ts';
import { mapResult } from '../requests/request.ts';
import { serverData } from '../requests/server-data.ts';
import { VexlaBlobSync } from '../storage/blob-sync.ts';
import { companyCopy } from '../storage/tenant-storage.ts';

const farmCopy = companyCopy<Partial<FarmBlob>>('vexla-fm-store:');
const plantLocations = companyCopy<unknown[]>('vexla-mfg-locations:');

/** It has a path of its own. Where the server holds nothing yet, the changes are put on this device's whole copy. */
function farmSync(farmBlobFrom: (stored: Partial<FarmBlob>) => FarmBlob) {
  const source = { loadLocal: () => farmBlobFrom(farmCopy.read() ?? {}), applyRemote() {} };
  return VexlaBlobSync<Partial<FarmBlob>>('fm-blob', source, {
    read: async (options) =>
      mapResult(
        await serverData.call('GET /contract-farming/fm-blob', options),
        ({ data = null, updatedAt = null }) => ({ data, updatedAt }),
      ),
    write: (data, options) => serverData.call('PUT /contract-farming/fm-blob', { body: { data }, ...options }),
  });
}

function otherSync(document: string) {
  const loadLocal = () => (document === 'mfg-locations' ? { locations: plantLocations.read() ?? [] } : undefined);
  return VexlaBlobSync<unknown>(document, { loadLocal, applyRemote() {} });
}

/** What was changed is on record, so it can be sent without the page that shows it. */
export async function sendDocument(document: string): Promise<void> {
  const farms = document === 'fm-blob' ? await import('#contract/farming/manage/farm-blob.ts') : undefined;
  const sync = farms ? farmSync(farms.farmBlobFrom) : otherSync(document);
  // In the same moment, before it pulls by itself.
  await sync.pull();
  sync.destroy();
}

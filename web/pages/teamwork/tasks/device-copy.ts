import { computed } from '@preact/signals';
import { mapResult, type Result } from '#core/requests/request.ts';
import { createResource, type ResourceState } from '#core/requests/resource.ts';
import type { CopyPrefix } from '#core/storage/company-copies.ts';
import { changeTenantBlob, readTenantBlob } from '#core/storage/tenant-blob.ts';
import { companyCopy } from '#core/storage/tenant-storage.ts';
import { pause } from '#core/time/pause.ts';

/** What the server holds, with this device's last copy standing in until it answers, or when it cannot. */
type CopyName = CopyPrefix extends infer Prefix ? (Prefix extends `vexla-tw-${infer Name}-` ? Name : never) : never;

export function withDeviceCopy<Data>(name: CopyName, read: () => Promise<Result<Data>>, slim = (data: Data) => data) {
  const device = companyCopy<Data>(`vexla-tw-${name}-`);
  const pulled = createResource(async () => {
    const result = await read();
    // Once it is shown, since a new copy would draw the same once more.
    if (result.ok) void pause(0).then(() => device.write(slim(result.data)));
    return result;
  });
  const state = computed((): ResourceState<Data> => {
    const data = pulled.state.value.status === 'loaded' ? null : device.read();
    return data === null ? pulled.state.value : { status: 'loaded', data };
  });

  return {
    pulled,
    state,
    reload: () => pulled.reload(),
    get data(): Data | undefined {
      return state.value.status === 'loaded' ? state.value.data : undefined;
    },
  };
}

/** A record of the company's that has no path of its own. Each change starts from a fresh read, and waits its turn. */
export function mirrored<Data>(name: CopyName, empty: Data) {
  const key = `teamwork-${name}`;
  const read = async () => mapResult(await readTenantBlob<Data>(key), ({ data }) => data ?? empty);
  const copy = withDeviceCopy(name, read);
  let turn: Promise<unknown> = Promise.resolve();

  async function apply(edit: (current: Data) => Data): Promise<Result> {
    const written = await changeTenantBlob<Data>(key, (stored) => edit(stored ?? empty));
    if (written.ok) await copy.reload();
    return written;
  }

  return Object.assign(copy, {
    change(edit: (current: Data) => Data): Promise<Result> {
      const outcome = turn.then(() => apply(edit));
      turn = outcome;
      return outcome;
    },
  });
}

import { signal } from '@preact/signals';
import type { AgencyClient } from '#contract/agency/agency.ts';
import { activeClient, activeClientId, returnToClient } from '../social-data.ts';

type Named = Pick<AgencyClient, 'clientId' | 'name'>;

/** A page starts with all clients, so a kept post tells for whom it is: `part` is kept with it while `isBegun`. */
export function keepClient(isBegun: () => boolean) {
  /** Until the post is shown again. */
  const former = signal<Named>();
  const part = {
    get value(): Named | undefined {
      const { clientId, name = '' } = former.value ?? activeClient.value ?? {};
      return clientId && isBegun() ? { clientId, name } : undefined;
    },
    set value(kept) {
      former.value = kept;
    },
  };
  /** Shows the post's client again, unless another was chosen since. */
  function resume() {
    if (former.value && !activeClientId.value) void returnToClient(former.value);
    former.value = undefined;
  }
  return { part, resume };
}

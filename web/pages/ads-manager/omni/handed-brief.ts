import { signal } from '@preact/signals';

/** A brief typed elsewhere, with which the omnichannel section opens its form. */
export const handedBrief = signal('');

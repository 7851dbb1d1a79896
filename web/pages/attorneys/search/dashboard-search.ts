import { computed, signal } from '@preact/signals';

export const query = signal('');

/** The hits then stand in place of the dashboard, and of the phone's home above it. */
export const isSearching = computed(() => query.value.trim() !== '');

/*
 * Wraps section navigation and toasts in short helpers, with `ecToast` reducing the tone to a
 * flag.
 */
import { showSection } from '#core/page-navigation.ts';
import { toast } from '#ui/feedback/toast.tsx';

export const switchTab = showSection;
export const ecSalesSub = (sub: string) => showSection('sales', { sub });
export const ecToast = (message: string, isError = false) => toast(message, isError ? 'error' : 'success');

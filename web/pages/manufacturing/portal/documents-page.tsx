import { lang } from '#core/language.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { PlantInvoices } from '#features/plant-invoices.tsx';
import './documents-page.css';
import { classNames } from '#ui/class-names.ts';

const query = new URLSearchParams(location.search);

/** The customer portal, which frames this page, keeps the id plain or inside an object. */
function framingSessionId(): string {
  try {
    const stored = (window.parent !== window && window.parent.localStorage.getItem('vexla-portal-session')) || '';
    const id: unknown = stored.startsWith('{') ? JSON.parse(stored).sessionId : stored;
    return typeof id === 'string' ? id : '';
  } catch {
    return '';
  }
}

const sessionId = query.get('sessionId') || framingSessionId();

const invoices = sessionId
  ? createModuleData().list('GET /portals/customer/invoices', 'invoices', { query: { sessionId } })
  : undefined;

export function DocumentsPage() {
  return (
    <main class={classNames('plant-documents', query.get('embed') === '1' && 'is-embedded')}>
      <h1>{lang('Manufacturing documents', 'Hati za uzalishaji')}</h1>
      <PlantInvoices invoices={invoices} />
    </main>
  );
}

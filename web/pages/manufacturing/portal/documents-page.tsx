/*
 * Shows a customer's plant invoices, framed by the portal or as a page of its own. The session id
 * is settled once, as the module loads, and without one no invoices are requested.
 */
import { lang } from '#core/language.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { PlantInvoices } from '#features/plant-invoices.tsx';
import { VisitorPage } from '#shell/portal/visitor-page.tsx';
import './documents-page.css';

const query = new URLSearchParams(location.search);

/** The customer portal, which frames this page, keeps the id plain or inside an object. */
function framingSessionId(): string {
  // Reading the parent's storage throws when it is of another origin, and so does parsing broken
  // JSON. Both end as an empty id.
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
  ? createModuleData().list('GET /portals/customer/invoices', 'invoices?', { query: { sessionId } })
  : undefined;

export function DocumentsPage() {
  const title = lang('Manufacturing documents', 'Hati za uzalishaji');
  const documents = <PlantInvoices invoices={invoices} />;
  // With `embed=1` the frame around it takes the place of the visitor page's own shell.
  if (query.get('embed') !== '1') return <VisitorPage title={title}>{documents}</VisitorPage>;
  return (
    <main class="plant-documents">
      <h1>{title}</h1>
      {documents}
    </main>
  );
}

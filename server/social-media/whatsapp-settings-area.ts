import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { connectedLines } from './connections.ts';

export const whatsAppSettingsArea = defineArea({
  modules: ['messaging', 'microfinance'],
  routes: [
    serve('GET /whatsapp/settings', (context) => {
      const connections = connectedLines(context).map(({ phoneNumberId }) => ({ phoneNumberId, status: 'active' }));
      return { connections, activeProvider: connections.length > 0 ? 'sandbox' : undefined };
    }),
  ],
});

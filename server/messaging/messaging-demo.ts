/*
 * Fills a demo company with a short SMS history by posting each message to the ordinary sending
 * route, so the records take the same path as real ones.
 */
import { defineDemo } from '#server/platform/demo.ts';

const MESSAGES = [
  ['0754310220', 'Habari Mzee Mrisho, saruji yako mifuko 40 imepakiwa na itafika Tegeta kabla ya saa nane mchana.'],
  ['0754310220', 'Asante kwa malipo ya TSh 920,000. Karibu tena Kilimanjaro Hardware.'],
  ['0754310220', 'Mabati ya geji 28 yamewasili. Bei ya jumla kuanzia mabati 50.'],
  ['0713448905', 'Your order of marine boards is ready for collection at our Nyerere Road shop.'],
];

export const messagingDemo = defineDemo({
  name: 'sms-history',
  async fill({ api }) {
    // Each post is awaited before the next, which sends the messages in the order listed.
    for (const [recipientPhoneNumber, body] of MESSAGES) {
      await api.post('/api/bulk-sms/messages', {
        recipientPhoneNumber,
        body,
        messageGroup: 'accounting-customer-message',
      });
    }
  },
});

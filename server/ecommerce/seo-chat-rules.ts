/*
 * Answers the prompt for a store's SEO metadata with sandbox text: the pattern lifts the store
 * name and products out of the prompt, and the reply is JSON cut to 60 and 160 characters.
 */
import { defineChatRules } from '#server/outside/language-model.ts';

export const seoChatRules = defineChatRules([
  {
    asks: /^Generate SEO metadata for an online store\. Store name: "(.*?)"\. Description: ".*"\. Products: (.*?)\. Country/su,
    modules: ['ecommerce'],
    answer: (_context, [, storeName, goods]) => ({
      text: JSON.stringify({
        seoTitle: `${storeName} | Shop online in Tanzania`.slice(0, 60),
        seoDescription: `Sandbox text: order ${goods} from ${storeName}, delivered in Tanzania.`.slice(0, 160),
      }),
    }),
  },
]);

/**
 * Builds the text of a PHP hook file from the values of one installation. Only the config function
 * varies, and the rest of the PHP is fixed text. Once installed, it registers a handler for each
 * listed WHMCS event. The handler collects a payload, posts it as JSON with the secret in a
 * header, and writes to the activity log when the answer is not HTTP 200.
 */
export interface InstallKit {
  endpoint: string;
  tenantId: string;
  baseUrl: string;
  /**
   * May be empty; the file is still built then, with an empty secret in its config.
   */
  inboundSecret: string;
  allowedSourceUrls: string[];
  allowedIps: string[];
}

/** Between single quotes PHP expands nothing, and only these two characters are special. */
const quoted = (text: string) => `'${text.replaceAll(/[\\']/g, String.raw`\$&`)}'`;
/**
 * An empty list gives [], which is still a valid PHP array.
 */
const listed = (texts: string[]) => `[${texts.map(quoted).join(', ')}]`;

/**
 * A value put into this template must pass through quoted or listed, since a raw one could end its
 * literal and run as PHP. The PHP variables survive because JavaScript replaces only a dollar sign
 * followed by a brace. Null payload entries are dropped while 0 and empty strings stay, and the
 * cast to object makes an empty payload travel as {} instead of [].
 */
export function buildWhmcsHookContent(kit: InstallKit): string {
  return `<?php
// Reports events to Vexla Business. Install it as includes/hooks/vexla_connector.php.
defined('WHMCS') or exit;

function vexla_connector_config()
{
    return [
        'endpoint' => ${quoted(kit.endpoint)},
        'tenantId' => ${quoted(kit.tenantId)},
        'sourceUrl' => ${quoted(kit.baseUrl)},
        'secret' => ${quoted(kit.inboundSecret)},
        'allowedSources' => ${listed(kit.allowedSourceUrls)},
        'allowedIps' => ${listed(kit.allowedIps)},
    ];
}

function vexla_connector_payload($vars)
{
    $payload = ['orderId' => $vars['orderid'] ?? null, 'serviceId' => $vars['params']['serviceid'] ?? null];
    if (isset($vars['invoiceid'])) {
        $invoice = localAPI('GetInvoice', ['invoiceid' => $vars['invoiceid']]);
        $client = localAPI('GetClientsDetails', ['clientid' => $invoice['userid'] ?? 0]);
        $payload += [
            'whmcsInvoiceId' => $vars['invoiceid'],
            'customerName' => $client['fullname'] ?? null,
            'status' => $invoice['status'] ?? null,
            'amount' => $invoice['total'] ?? null,
            'paymentUrl' => rtrim(vexla_connector_config()['sourceUrl'], '/') . '/viewinvoice.php?id=' . $vars['invoiceid'],
        ];
    }
    return array_filter($payload, function ($value) {
        return $value !== null;
    });
}

foreach (['InvoiceCreated', 'AddInvoicePayment', 'InvoicePaid', 'InvoiceCancelled', 'AcceptOrder', 'AfterModuleCreate', 'AfterModuleSuspend', 'AfterModuleUnsuspend', 'AfterModuleTerminate'] as $event) {
    add_hook($event, 1, function ($vars) use ($event) {
        $config = vexla_connector_config();
        $payload = vexla_connector_payload($vars);
        $call = curl_init($config['endpoint']);
        curl_setopt_array($call, [
            CURLOPT_POSTFIELDS => json_encode(['tenantId' => $config['tenantId'], 'sourceUrl' => $config['sourceUrl'], 'eventType' => $event, 'payload' => (object) $payload]),
            CURLOPT_HTTPHEADER => ['Content-Type: application/json', 'X-Vexla-Secret: ' . $config['secret']],
            CURLOPT_RETURNTRANSFER => true,
            CURLOPT_TIMEOUT => 10,
        ]);
        curl_exec($call);
        if (curl_getinfo($call, CURLINFO_HTTP_CODE) !== 200) {
            logActivity('Vexla did not take the event ' . $event);
        }
    });
}
`;
}

/*
 * Puts the papers that let a broker clear cargo on one screen: permits, bonds and credentials.
 * Each list is tied to a record type and loads its own rows, and the screen keeps no state. One
 * generic expiry column serves the three lists, so their dates are badged alike.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, type Column, textColumn } from '#ui/table/columns.tsx';
import { expiryBadge, label } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { RegisterList, statusColumn } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { jobColumn } from '../clearing-data.ts';

/**
 * Works for any row with these two optional fields. A row without a date gets no badge, and a row
 * without reminderDays passes undefined, leaving the choice of warning period to expiryBadge.
 */
function expiryColumn<Row extends { expiresAt?: string; reminderDays?: number }>(): Column<Row> {
  return badgeColumn(TRADE.expiry(), (row) =>
    row.expiresAt ? expiryBadge(row.expiresAt, row.reminderDays) : undefined,
  );
}

export function View() {
  // The permit list alone needs the clearing jobs, because jobColumn turns a job id into its
  // number. The other two lists have no job column and can do without them.
  return (
    <Screen
      title={lang('Permits, bonds and credentials', 'Vibali, dhamana na leseni')}
      mainAction={newAction('cargoPermit', lang('Permit', 'Kibali'))}
      moreActions={[
        newAction('customsBond', lang('Bond', 'Dhamana')),
        newAction('brokerCredential', lang('Credential', 'Leseni')),
      ]}
    >
      <RegisterList<'cargo_permit'>
        type="cargo_permit"
        needs={['clearing_job']}
        heading={lang('Cargo permits', 'Vibali vya mizigo')}
        columns={[
          textColumn(lang('Authority', 'Mamlaka'), (permit) => permit.authority, { strong: true }),
          textColumn(WORDS.type(), (permit) => permit.permitType),
          jobColumn(),
          expiryColumn(),
          statusColumn(),
        ]}
      />
      <RegisterList<'customs_bond'>
        type="customs_bond"
        heading={lang('Customs bonds', 'Dhamana za forodha')}
        emptyAction={false}
        columns={[
          textColumn(lang('Bond', 'Dhamana'), (bond) => bond.bondNumber, {
            strong: true,
            detail: (bond) => bond.bondType,
          }),
          textColumn(TRADE.guarantor(), (bond) => bond.guarantorName),
          amountColumn(WORDS.amount(), (bond) => bond.amount),
          expiryColumn(),
          statusColumn(),
        ]}
      />
      <RegisterList<'broker_credential'>
        type="broker_credential"
        heading={lang('Broker credentials', 'Leseni za wakala')}
        emptyAction={false}
        columns={[
          textColumn(WORDS.type(), (credential) => label(credential.credentialType), { strong: true }),
          textColumn(WORDS.reference(), (credential) => credential.referenceNumber, { phone: 'double' }),
          expiryColumn(),
          statusColumn(),
        ]}
      />
    </Screen>
  );
}

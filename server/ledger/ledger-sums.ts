import { defineKeptFigures } from '#server/platform/store/database.ts';
import './journal-tables.ts';

const ADD = `ON CONFLICT DO UPDATE SET
  debit = debit + excluded.debit, credit = credit + excluded.credit, postings = postings + excluded.postings`;

const sumsOf = (entry: string) => `
  SELECT ${entry}.tenant_id, ${entry}.day, ${entry}.branch_id, ifnull(${entry}.project_id, ''), account_id,
    sum(max(amount, 0)), sum(max(-amount, 0)), count(*)`;

const TAKE_OLD = `
  UPDATE ledger_sums SET
    debit = debit - (SELECT sum(max(amount, 0)) FROM journal_lines AS line
      WHERE entry_id = old.id AND line.account_id = ledger_sums.account_id),
    credit = credit - (SELECT sum(max(-amount, 0)) FROM journal_lines AS line
      WHERE entry_id = old.id AND line.account_id = ledger_sums.account_id),
    postings = postings - (SELECT count(*) FROM journal_lines AS line
      WHERE entry_id = old.id AND line.account_id = ledger_sums.account_id)
  WHERE old.status = 'posted' AND tenant_id = old.tenant_id AND day = old.day AND branch_id = old.branch_id
    AND project_id = ifnull(old.project_id, '')
    AND account_id IN (SELECT account_id FROM journal_lines WHERE entry_id = old.id)`;

/**
 * What was posted to each account on each day, and in how many lines, so that no figure has to add up the whole journal.
 * The triggers reach whoever writes to it, a restore too. An entry's lines never change: it is deleted and posted afresh.
 */
defineKeptFigures(`
  CREATE TABLE IF NOT EXISTS ledger_sums (
    tenant_id TEXT NOT NULL, day TEXT NOT NULL, branch_id TEXT NOT NULL, project_id TEXT NOT NULL,
    account_id TEXT NOT NULL, debit INTEGER NOT NULL, credit INTEGER NOT NULL, postings INTEGER NOT NULL,
    PRIMARY KEY (tenant_id, day, branch_id, project_id, account_id)
  ) WITHOUT ROWID;

  CREATE TRIGGER IF NOT EXISTS ledger_sums_with_line AFTER INSERT ON journal_lines BEGIN
    INSERT INTO ledger_sums
      SELECT tenant_id, day, branch_id, ifnull(project_id, ''), new.account_id, max(new.amount, 0), max(-new.amount, 0), 1
      FROM journal_entries WHERE id = new.entry_id AND status = 'posted' ${ADD};
  END;

  CREATE TRIGGER IF NOT EXISTS ledger_sums_without_entry BEFORE DELETE ON journal_entries BEGIN ${TAKE_OLD};
  END;

  CREATE TRIGGER IF NOT EXISTS ledger_sums_of_changed_entry
  AFTER UPDATE OF status, day, branch_id, project_id ON journal_entries BEGIN ${TAKE_OLD};
    INSERT INTO ledger_sums ${sumsOf('new')}
      FROM journal_lines WHERE entry_id = new.id AND new.status = 'posted' GROUP BY account_id ${ADD};
  END;

  -- A journal that is older than its sums.
  INSERT INTO ledger_sums ${sumsOf('entry')}
    FROM journal_entries AS entry JOIN journal_lines ON entry_id = entry.id
    WHERE status = 'posted' AND NOT EXISTS (SELECT 1 FROM ledger_sums) GROUP BY 1, 2, 3, 4, 5`);

/** For conditions on an `entry`. A row without sums is left of postings that are gone. */
export const LEDGER_SUMS = '(SELECT * FROM ledger_sums WHERE debit <> 0 OR credit <> 0) AS entry';

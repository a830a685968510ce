import type { AuditSummary } from '../../core/contracts/projectAudit.ts';

/** Counts the imported cables of which both ends are known. */
export function measureCoverage({ total, unknownEndCables }: AuditSummary['physical']) {
  const all = total ?? 0;
  const known = all - (unknownEndCables ?? 0);
  return { known, total: all, percent: all === 0 ? '—' : Math.round((known * 100) / all) };
}

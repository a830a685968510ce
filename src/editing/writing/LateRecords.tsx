import { useSyncExternalStore } from 'react';
import { Link, useLocation } from 'react-router';
import { identifyNote, type LateRecord, lateRecords } from '../../core/api/lateRecords.ts';
import { useTexts } from '../../translations/useTexts.ts';
import '../editing.css';

/**
 * Shows notes on every screen about records that were stored late, after the user had created them again or others
 * in their place, and about failed writes whose own screen is closed or no longer shows the failure. Each note links to
 * the page in question.
 */
export function LateRecords({ userId }: { readonly userId: string | undefined }) {
  const records = useSyncExternalStore(lateRecords.subscribe, lateRecords.list);
  // Several failures on one page make one note.
  const notes = new Map(
    records.filter((record) => record.userId === userId).map((record) => [identifyNote(record), record]),
  );
  return [...notes].map(([id, record]) => <LateRecordNote key={id} record={record} />);
}

function LateRecordNote({ record }: { readonly record: LateRecord }) {
  const { t } = useTexts();
  const { pathname, search } = useLocation();
  const { name, found, pages } = record;
  const elsewhere = [...new Set(pages)].filter((page) => page !== pathname + search);
  function tell() {
    const count = found.length;
    if (count === 0) return t('lateSuccess.notSaved');
    if (count === 1) return name ? t('lateSuccess.created', { name }) : t('lateSuccess.createdUnnamed');
    return name ? t('lateSuccess.several', { count, name }) : t('lateSuccess.severalUnnamed', { count });
  }
  return (
    <div role="status" className="work-warning sticky-warning">
      <p>{tell()}</p>
      <div className="actions">
        {elsewhere.map((page, index) => (
          <Link key={page} className="button" to={page}>
            {t('lateSuccess.open')}
            {elsewhere.length > 1 && ` (${index + 1})`}
          </Link>
        ))}
        <button type="button" onClick={() => lateRecords.remove(record)}>
          {t('recognition.close')}
        </button>
      </div>
    </div>
  );
}

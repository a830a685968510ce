/*
 * Lists the warnings of an import with their number and asks for one acknowledgement that covers
 * them all. The tick is held by the caller; as long as it is missing on an open import, a note
 * asks for it. Without warnings there is neither a checkbox nor a note.
 */
import { TriangleAlert } from 'lucide-react';
import type { ImportIssue } from '../../core/contracts/importModel.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly warnings: readonly ImportIssue[];
  /** Whether the import is closed, so that its warnings needn't be acknowledged. */
  readonly isClosed: boolean;
  /**
   * This has no effect on what is shown if the import is closed or has no warnings.
   */
  readonly isAcknowledged: boolean;
  readonly onAcknowledge: (acknowledged: boolean) => void;
}

export function ImportWarnings({ warnings, isClosed, isAcknowledged, onAcknowledge }: Props) {
  const { t } = useTexts();
  return (
    <section className="panel">
      <h2>
        {t('projectImport.validation.warningsHeading')} ({warnings.length})
      </h2>
      {warnings.length === 0 ? (
        <p className="soft">{t('projectImport.validation.noWarnings')}</p>
      ) : (
        <>
          <ul className="rows import-issues">
            {warnings.map((warning, at) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: issues have no unique id
              <Warning key={at} warning={warning} />
            ))}
          </ul>
          {!isClosed && (
            <label>
              <input
                type="checkbox"
                checked={isAcknowledged}
                onChange={({ target }) => onAcknowledge(target.checked)}
              />
              {t('projectImport.validation.acknowledgeLabel')}
            </label>
          )}
          {!isClosed && !isAcknowledged && (
            <p className="work-warning">{t('projectImport.validation.acknowledgeRequired')}</p>
          )}
        </>
      )}
    </section>
  );
}

/**
 * The badge names the sheet and row that the warning stems from, such as "R12" for row 12, and
 * needs a lineage with a row number.
 */
function Warning({ warning: { code, message, lineage } }: { readonly warning: ImportIssue }) {
  const { tFirst } = useTexts();
  // If there is a text for the code, it becomes the main line and the original message moves below
  // it in small print. Otherwise the message itself is the main line.
  const explanation = tFirst([`projectImport.validation.warningExplain.${code}`]);
  return (
    <li>
      <TriangleAlert size={20} aria-hidden />
      <div>
        <code>{code}</code>{' '}
        {lineage?.rowNumber && (
          <span className="badge">
            {lineage.sheet} · R{lineage.rowNumber}
          </span>
        )}
        <p>{explanation ?? message}</p>
        {explanation && <small>{message}</small>}
      </div>
    </li>
  );
}

import { TriangleAlert } from 'lucide-react';
import { useId } from 'react';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import '../objects.css';
import { useImportWarnings } from './useImportWarnings.ts';

interface Props {
  readonly projectId: string;
  /** Shows only the warnings about this cabinet. */
  readonly kvzNumber?: string;
}

/** Warnings from the import of the fibre concept, for the office to check. Shows nothing if there are none. */
export function ImportWarningsPanel({ projectId, kvzNumber }: Props) {
  const { t, tFirst } = useTexts();
  const titleId = useId();
  const { data: warnings = [] } = useImportWarnings(projectId, kvzNumber);
  if (warnings.length === 0) return null;
  return (
    <section className="import-warnings" aria-labelledby={titleId}>
      <CollapsibleSection
        title={
          <h2>
            <TriangleAlert size={20} aria-hidden />
            <span id={titleId}>{t('adminImportWarnings.title')}</span>{' '}
            <span className="import-warning-count">({warnings.length})</span>
          </h2>
        }
      >
        <p className="soft">{t('adminImportWarnings.hint')}</p>
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: lets the keyboard scroll a long list */}
        <ul tabIndex={0}>
          {warnings.map(({ code, message, lineage }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: warnings have no ids, and two can be alike
            <li key={index} data-warning-code={code}>
              <b>{tFirst([`adminImportWarnings.codes.${code}`]) ?? code}</b> — {message}
              {lineage?.sheet && (
                <small>
                  {' '}
                  {lineage.sheet}
                  {lineage.rowNumber != null && ` · #${lineage.rowNumber}`}
                </small>
              )}
            </li>
          ))}
        </ul>
      </CollapsibleSection>
    </section>
  );
}

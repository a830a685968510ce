import { useQuery } from '@tanstack/react-query';
import type { ImportEntry } from '../../core/contracts/importEntries.ts';
import type { FieldEvidence } from '../../core/contracts/recognition.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import { FactList } from '../../core/ui/FactList.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { EntryEditor } from '../draft/EntryEditor.tsx';
import { entryQuery } from '../draft/importEntries.ts';
import type { PageRegion } from '../viewer/PageRegion.ts';
import { ShowSourceButton } from '../workspace/ShowSourceButton.tsx';
import { formatSourceValue, nameSourceField } from '../workspace/sourceFields.ts';
import { locate } from './listRegions.ts';
import type { RunEntries } from './useRunEntries.ts';

interface Props {
  readonly projectId: string;
  readonly documentId: string;
  readonly entry: ImportEntry;
  readonly entries: RunEntries;
  readonly isEditing: boolean;
  readonly onEditing: (isEditing: boolean) => void;
  readonly onMerge: () => void;
  readonly onSource: (region: PageRegion) => void;
}

/**
 * Shows where in the document an entry was found, and lets the user edit the entry or merge it with a duplicate.
 */
export function EntryDetail(props: Props) {
  const { projectId, documentId, entry, entries, isEditing, onEditing, onMerge, onSource } = props;
  const { t, locale } = useTexts();
  const query = useQuery(entryQuery({ projectId, revisionId: entry.revisionId }, entry.id));
  const { data: detail } = query;
  if (!detail) return <QueryState query={query} />;
  const { duplicateKeys = [], priorDifference } = detail.recognitionMeta ?? {};
  return (
    <>
      {priorDifference && (
        <div className="work-warning">
          <b>{t('recognition.priorDifference')}</b>
          <ul>
            {Object.entries(priorDifference.previousFields).map(([name, value]) => (
              <li key={name}>
                {nameSourceField(name)}: {formatSourceValue(name, value, locale)}
              </li>
            ))}
          </ul>
        </div>
      )}
      <section className="evidence" aria-label={t('recognition.sources')}>
        <PagedList
          query={entries.evidence}
          page={entries.evidencePage}
          onPage={entries.turnEvidenceTo}
          empty={null}
        >
          {(rows) =>
            [...groupBy(rows, nameReading)].map(([reading, found]) => (
              <ReadPlace key={reading} found={found} onSource={onSource} />
            ))
          }
        </PagedList>
      </section>
      {isEditing && (
        <EntryEditor
          key={detail.id}
          projectId={projectId}
          documentId={documentId}
          revisionId={detail.revisionId}
          entry={detail}
          onClose={() => onEditing(false)}
        />
      )}
      {/* Hidden instead of removed, so that the button can take the focus again when the form closes. */}
      <div hidden={isEditing}>
        <div className="actions">
          <button type="button" onClick={() => onEditing(true)}>
            {t('edit')}
          </button>
          {duplicateKeys.length > 0 && (
            <button type="button" onClick={onMerge}>
              {t('recognition.merge')}
            </button>
          )}
        </div>
      </div>
      <QueryState query={query} />
    </>
  );
}

/** The same for all values that were read from one text. A place can contain several texts. */
function nameReading({ regionId, method, rawText }: FieldEvidence): string {
  return [regionId, method, rawText].join(' ');
}

interface PlaceProps {
  /** All values that were read from one text. */
  readonly found: readonly FieldEvidence[];
  readonly onSource: (region: PageRegion) => void;
}

function ReadPlace({ found, onSource }: PlaceProps) {
  const { t, locale } = useTexts();
  const [first] = found;
  if (!first) return null;
  return (
    <div className="read-place">
      <FactList
        facts={found.map(({ fieldCode, normalized }) => [
          nameSourceField(fieldCode, t('recognition.relationship')),
          formatSourceValue(fieldCode, normalized, locale),
        ])}
      />
      <div className="record-row">
        <details className="grow">
          <summary>{t('recognition.original')}</summary>
          <p className="written">{first.rawText}</p>
          <small className="soft">{t(`recognition.methods.${first.method}`)}</small>
        </details>
        <ShowSourceButton pageNumber={first.source.pageNumber} onClick={() => onSource(locate(first))} />
      </div>
    </div>
  );
}

import { useQuery } from '@tanstack/react-query';
import type { ImportEntry } from '../../core/contracts/importEntries.ts';
import type { FieldEvidence } from '../../core/contracts/recognition.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { EntryEditor } from '../draft/EntryEditor.tsx';
import type { PageRegion } from '../viewer/PageRegion.ts';
import { ShowSourceButton } from '../workspace/ShowSourceButton.tsx';
import { formatSourceValue, nameSourceField } from '../workspace/sourceFields.ts';
import { entryQuery } from './analysisPaths.ts';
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

/** An entry with what the document says for it, and the ways to change it. */
export function EntryDetail(props: Props) {
  const { projectId, documentId, entry, entries, isEditing, onEditing, onMerge, onSource } = props;
  const { t, locale } = useTexts();
  const query = useQuery(entryQuery(projectId, entry));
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
            rows.map((evidence) => <EvidenceRow key={evidence.id} evidence={evidence} onSource={onSource} />)
          }
        </PagedList>
      </section>
      {isEditing ? (
        <EntryEditor
          key={detail.id}
          projectId={projectId}
          documentId={documentId}
          revisionId={detail.revisionId}
          entry={detail}
          onClose={() => onEditing(false)}
        />
      ) : (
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
      )}
      <QueryState query={query} />
    </>
  );
}

interface EvidenceProps {
  readonly evidence: FieldEvidence;
  readonly onSource: (region: PageRegion) => void;
}

function EvidenceRow({ evidence, onSource }: EvidenceProps) {
  const { t, locale } = useTexts();
  const { fieldCode, normalized, rawText, method, source } = evidence;
  return (
    <div className="record-row">
      <div className="grow">
        <small className="soft">{nameSourceField(fieldCode, t('recognition.relationship'))}</small>
        <p>
          <b>{formatSourceValue(fieldCode, normalized, locale)}</b>
        </p>
        <details>
          <summary>{t('recognition.original')}</summary>
          <p className="written">{rawText}</p>
          <small className="soft">{t(`recognition.methods.${method}`)}</small>
        </details>
      </div>
      <ShowSourceButton pageNumber={source.pageNumber} onClick={() => onSource(locate(evidence))} />
    </div>
  );
}

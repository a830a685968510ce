import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import type { AnalysisJob } from '../../core/contracts/recognition.ts';
import {
  REFERENCE_LISTS,
  type ReferenceList,
  type ReferenceRecord,
} from '../../core/contracts/referenceData.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { ChoiceButtons } from '../../core/ui/ChoiceButtons.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { PlacedRectangle } from '../viewer/PageRegion.ts';
import { AnalysisRunSelect } from '../workspace/AnalysisRunSelect.tsx';
import { DocumentWorkspace } from '../workspace/DocumentWorkspace.tsx';
import { useAnalysisRun } from '../workspace/useAnalysisRun.ts';
import { type DocumentFocus, useDocumentFocus } from '../workspace/useDocumentFocus.ts';
import { QualitySummary } from './QualitySummary.tsx';
import { ReferenceEditor } from './ReferenceEditor.tsx';
import { ReferenceFilters } from './ReferenceFilters.tsx';
import { QualityRow, ReferenceRow } from './ReferenceRow.tsx';
import { noFilter, qualityQuery, type ReferenceFilter, referencesQuery } from './referenceQueries.ts';
import './reference.css';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
  /** Whether to show the quality of the analyses instead of the reference data. */
  readonly quality?: boolean;
}

/**
 * Shows the reference data that users have recorded from a document, or the quality of its analyses compared with
 * that data. Neither changes the network.
 */
export default function ReferenceUI({ quality = false, ...place }: Props) {
  return quality ? <RecognitionQuality {...place} /> : <ReferenceData {...place} />;
}

type PlaceProps = Omit<Props, 'quality'>;

function RecognitionQuality({ projectId, document }: PlaceProps) {
  const { t, locale } = useTexts();
  const focus = useDocumentFocus();
  const choice = useAnalysisRun(projectId, document.id, { isHeld: false });
  const { runId } = choice;
  const [{ page, filter }, setView] = useState({ page: 1, filter: noFilter });
  const query = useQuery({
    ...qualityQuery({ projectId, documentId: document.id }, page, filter, runId),
    enabled: runId !== undefined,
    placeholderData: keepPreviousData,
  });
  const report = runId === undefined ? undefined : query.data;
  return (
    <DocumentWorkspace
      projectId={projectId}
      document={document}
      focus={focus}
      resultsLabel={t('reference.quality')}
    >
      <div className="references">
        <AnalysisRunSelect
          label={t('reference.selectAnalysis')}
          choice={choice}
          describe={(run) => describeRun(run, locale)}
          onChange={() => setView({ page: 1, filter })}
        />
        <QueryState query={choice.query} />
        {report && (
          <QualitySummary report={report} pageCount={document.pageCount} objectType={filter.objectType} />
        )}
        <ReferenceFilters
          list="quality"
          pageCount={document.pageCount}
          filter={filter}
          isDisabled={runId === undefined}
          onChange={(next) => setView({ page: 1, filter: next })}
        />
        {runId !== undefined && (
          <PagedList
            query={query}
            page={page}
            onPage={(next) => setView({ page: next, filter })}
            isNarrowed={Object.values(filter).some(Boolean)}
          >
            {(items) => (
              <ul className="panel rows">
                {items.map((item, index) => (
                  // biome-ignore lint/suspicious/noArrayIndexKey: a comparison has no id and no state
                  <QualityRow key={index} item={item} onSource={(region) => showPlace(focus, region)} />
                ))}
              </ul>
            )}
          </PagedList>
        )}
        <p className="soft">{t('reference.independent')}</p>
      </div>
    </DocumentWorkspace>
  );
}

/** The item in the open form. */
interface Edited {
  readonly record: ReferenceRecord | undefined;
  readonly region: PlacedRectangle;
}

interface Work {
  readonly edited?: Edited;
  /** The area that the user has drawn last. */
  readonly selection?: PlacedRectangle;
}

function ReferenceData({ projectId, document }: PlaceProps) {
  const { t, locale } = useTexts();
  const place = { projectId, documentId: document.id };
  const focus = useDocumentFocus();
  const [{ list, page, filter }, setView] = useState<View>({ list: 'records', page: 1, filter: noFilter });
  const [work, setWork] = useState<Work>({});
  const { selection, edited } = work;
  const isIssue = list === 'issues';
  const choice = useAnalysisRun(projectId, document.id, {
    isHeld: isIssue && edited !== undefined,
    enabled: isIssue,
  });
  const { runId } = choice;
  function select(region: PlacedRectangle) {
    setWork((last) => ({ ...last, selection: region }));
    focus.focus({ ...region, id: FOCUSED });
    focus.setPane('RESULTS');
  }

  function open(record: ReferenceRecord | undefined, region: PlacedRectangle) {
    setWork({ edited: { record, region } });
    focus.focus({ ...region, id: FOCUSED });
  }

  function close() {
    // Keeps the form open if the user has drawn another area during the save, since that area isn't stored yet.
    setWork((latest) => (latest === work ? {} : latest));
  }

  return (
    <DocumentWorkspace
      projectId={projectId}
      document={document}
      focus={focus}
      resultsLabel={t('reference.title')}
      onSelect={select}
    >
      <div className="references">
        <ChoiceButtons
          label={t('reference.title')}
          items={REFERENCE_LISTS.map((value) => ({ value, label: t(`reference.${value}`) }))}
          value={list}
          isDisabled={edited !== undefined}
          onChange={(next) => setView({ list: next, page: 1, filter: { ...filter, status: '' } })}
        />
        {edited && <small>{t('documents.finishFirst')}</small>}
        {isIssue && (
          <>
            <AnalysisRunSelect
              label={t('reference.selectAnalysis')}
              choice={choice}
              describe={(run) => describeRun(run, locale)}
              isDisabled={edited !== undefined}
              onChange={() => setView({ list, page: 1, filter })}
            />
            <QueryState query={choice.query} />
          </>
        )}
        {edited ? (
          <ReferenceEditor
            place={place}
            list={list}
            record={edited.record}
            region={selection ?? edited.region}
            isRedrawn={selection !== undefined}
            objectType={filter.objectType}
            runId={runId}
            onSource={(region) => showPlace(focus, region)}
            onClose={close}
          />
        ) : (
          <div className="new-reference">
            <p role="status">
              {selection
                ? t('reference.selectionReady', { page: selection.pageNumber })
                : t('reference.selectArea')}
            </p>
            <button
              type="button"
              className="primary"
              disabled={!selection || (isIssue && runId === undefined)}
              onClick={() => selection && open(undefined, selection)}
            >
              {t('reference.create')}
            </button>
          </div>
        )}
        <ReferenceFilters
          list={list}
          pageCount={document.pageCount}
          filter={filter}
          isDisabled={edited !== undefined}
          onChange={(next) => setView({ list, page: 1, filter: next })}
        />
        {(!isIssue || choice.query.data) && (
          <RecordList
            key={list}
            query={referencesQuery(place, list, page, filter, runId)}
            page={page}
            onPage={(next) => setView({ list, page: next, filter })}
            isNarrowed={Object.values(filter).some(Boolean)}
            canEdit={edited === undefined}
            onEdit={(record) => open(record, record.region)}
            onSource={(region) => showPlace(focus, region)}
          />
        )}
        <p className="soft">{t('reference.independent')}</p>
      </div>
    </DocumentWorkspace>
  );
}

interface RecordListProps {
  readonly query: ReturnType<typeof referencesQuery>;
  readonly page: number;
  readonly onPage: (page: number) => void;
  readonly isNarrowed: boolean;
  readonly canEdit: boolean;
  readonly onEdit: (record: ReferenceRecord) => void;
  readonly onSource: (region: PlacedRectangle) => void;
}

function RecordList({ query, page, onPage, isNarrowed, canEdit, onEdit, onSource }: RecordListProps) {
  const records = useQuery({ ...query, placeholderData: keepPreviousData });
  return (
    <PagedList query={records} page={page} onPage={onPage} isNarrowed={isNarrowed}>
      {(rows) => (
        <ul className="panel rows">
          {rows.map((record) => (
            <ReferenceRow
              key={record.id}
              record={record}
              canEdit={canEdit}
              onEdit={() => onEdit(record)}
              onSource={onSource}
            />
          ))}
        </ul>
      )}
    </PagedList>
  );
}

interface View {
  readonly list: ReferenceList;
  readonly page: number;
  readonly filter: ReferenceFilter;
}

/** Id of the only region that the viewer shows here. */
const FOCUSED = 'reference-focus';

function showPlace(focus: DocumentFocus, region: PlacedRectangle) {
  focus.showSource({ ...region, id: FOCUSED });
}

function describeRun({ algorithmVersion, createdAt }: AnalysisJob, locale: string): string {
  return [algorithmVersion, formatDateTime(createdAt, locale)].filter(Boolean).join(' · ');
}

import { useEffect, useEffectEvent, useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import type { VersionInput } from '../../core/contracts/fields.ts';
import type { ImportEntry } from '../../core/contracts/importEntries.ts';
import type { AnalysisJob } from '../../core/contracts/recognition.ts';
import { ChoiceButtons } from '../../core/ui/ChoiceButtons.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import type { ServerWriting } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { PageRegion } from '../viewer/PageRegion.ts';
import { analysisPath, analysisQuery } from '../workspace/analysisPath.ts';
import { DocumentWorkspace } from '../workspace/DocumentWorkspace.tsx';
import { isJobActive } from '../workspace/useAnalysisRun.ts';
import { useDocumentFocus } from '../workspace/useDocumentFocus.ts';
import { EdgeList } from './EdgeList.tsx';
import { EntryDetail } from './EntryDetail.tsx';
import { EntryList } from './EntryList.tsx';
import { listRegions, locate } from './listRegions.ts';
import { MergeDuplicatesDialog } from './MergeDuplicatesDialog.tsx';
import { useRunEntries } from './useRunEntries.ts';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
  readonly run: AnalysisJob;
  readonly write: ServerWriting;
  readonly isEditing: boolean;
  readonly onEditing: (isEditing: boolean) => void;
}

/** Shows the document beside the results of an analysis. */
export function RunWorkspace({ projectId, document, run, write, isEditing, onEditing }: Props) {
  const { t } = useTexts();
  const focus = useDocumentFocus();
  const entries = useRunEntries(projectId, run);
  const { selected, evidence } = entries;
  const [tab, setTab] = useState<'entries' | 'edges'>('entries');
  const [merged, setMerged] = useState<ImportEntry>();
  const forms = useGuardedPart();

  /** Runs a step that closes the open form. If the form contains unsaved input, the user is asked first. */
  function leaveForm(step: () => void) {
    forms.askBefore(() => {
      onEditing(false);
      setMerged(undefined);
      step();
    });
  }

  function select(entry: ImportEntry | undefined) {
    leaveForm(() => {
      setTab('entries');
      entries.select(entry);
      focus.focus(null);
    });
  }

  const firstEvidence = evidence.data?.items[0];
  const showFirst = useEffectEvent(() => firstEvidence && focus.focus(locate(firstEvidence)));
  useEffect(() => {
    if (firstEvidence?.id) showFirst();
  }, [firstEvidence?.id]);

  function openRegion({ id }: PageRegion) {
    const holdsIt = ({ regions }: ImportEntry) => regions.some((region) => region.id === id);
    const entry = entries.query.data?.items.find(holdsIt);
    const isOfSelected = evidence.data?.items.some(({ regionId }) => regionId === id);
    if (!entry && !isOfSelected) return;
    if (entry && entry.id !== selected?.id) select(entry);
    else if (tab === 'edges') leaveForm(() => setTab('entries'));
    focus.setPane('RESULTS');
  }

  function complete() {
    const versionOf = analysisPath(projectId, run.id);
    const path = joinPaths(versionOf, apiPath`/complete`);
    const search = searchChange(analysisQuery(projectId, run.id), ({ state }) => state === 'COMPLETED');
    write.mutate(serverWrite<VersionInput>('POST', path, { version: run.version }, search, { versionOf }));
  }

  return (
    <DocumentWorkspace
      projectId={projectId}
      document={document}
      focus={focus}
      resultsLabel={t('recognition.mobile.RESULTS')}
      regions={listRegions(entries.query.data?.items ?? [], evidence.data?.items ?? [])}
      onRegion={openRegion}
    >
      {isJobActive(run) ? (
        <p className="soft">{t(`recognition.states.${run.state}`)}</p>
      ) : (
        <DirtyFlagContext value={forms.report}>
          <ChoiceButtons
            label={t('recognition.mobile.RESULTS')}
            items={[
              { value: 'entries', label: t('recognition.entries') },
              { value: 'edges', label: t('recognition.edges') },
            ]}
            value={tab}
            onChange={setTab}
            isDisabled={isEditing}
          />
          {tab === 'entries' ? (
            <EntryList entries={entries} onSelect={select} beforeChange={leaveForm}>
              {(entry) => (
                <EntryDetail
                  projectId={projectId}
                  documentId={document.id}
                  entry={entry}
                  entries={entries}
                  isEditing={isEditing && !merged}
                  onEditing={onEditing}
                  onMerge={() => {
                    setMerged(entry);
                    onEditing(true);
                  }}
                  onSource={focus.showSource}
                />
              )}
            </EntryList>
          ) : (
            <EdgeList
              key={run.id}
              projectId={projectId}
              run={run}
              isEditing={isEditing}
              onEditing={onEditing}
              onCancel={() => leaveForm(() => {})}
              focus={focus}
            />
          )}
          {run.state === 'REVIEW_REQUIRED' && (
            <div className="actions">
              <GatedButton
                isRunning={write.isPending}
                disabledReason={isEditing ? t('documents.finishFirst') : undefined}
                onClick={complete}
              >
                {t('recognition.completeReview')}
              </GatedButton>
            </div>
          )}
          {merged && (
            <MergeDuplicatesDialog
              projectId={projectId}
              runId={run.id}
              entry={merged}
              onCancel={() => leaveForm(() => {})}
              onMerged={() => {
                onEditing(false);
                setMerged(undefined);
                entries.select(undefined);
              }}
            />
          )}
        </DirtyFlagContext>
      )}
    </DocumentWorkspace>
  );
}

import { Download } from 'lucide-react';
import { useState } from 'react';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { StoredPackage } from '../../offline/offlineTypes.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { FieldActions } from './useFieldActions.ts';
import type { FieldAddress } from './useFieldAddress.ts';
import { type ListedProject, useServerProjects, useServerTasks } from './useServerLists.ts';

interface Props extends Pick<FieldActions, 'isBusy' | 'runFieldAction'> {
  readonly userId: string;
  readonly packages: readonly StoredPackage[];
  readonly address: FieldAddress;
  /** Whether the selected project is in the trash. */
  readonly isTrashed: boolean;
}

/** Downloads a project, or some of its objects, to the device. */
export function PreparationPanel({ userId, packages, address, isTrashed, ...actions }: Props) {
  const { isBusy, runFieldAction } = actions;
  const { t } = useTexts();
  const layer = useOfflineLayer();
  const isOnline = useIsOnline();
  const { projectId, selectProject, openObject } = address;
  const listed = useServerProjects(userId);
  const projects = mergeProjects(listed.data ?? [], packages);
  // With a selected project, the page header with its `h1` is hidden.
  const Heading = projectId === undefined ? 'h2' : 'h1';
  // Fetches nothing for a project in the trash: the server would only refuse, and the screen already says why.
  const tasks = useServerTasks(isTrashed ? undefined : projectId);
  const [selection, setSelection] = useState<Selection>({ ids: [] });
  const chosenIds = selection.projectId === projectId ? selection.ids : [];
  const canDownload = !isBusy && isOnline && projectId !== undefined;

  function download(objectIds?: readonly string[]) {
    return runFieldAction(() => layer.refreshPackage(projectId ?? '', objectIds), 'offlineField.downloaded');
  }

  async function downloadOne(objectId: string) {
    const { href } = window.location;
    const isDownloaded = await download([objectId]);
    // The user may have gone on to something else in the meantime.
    if (projectId && isDownloaded && window.location.href === href) openObject(projectId, objectId);
  }

  function choose(objectId: string, isWanted: boolean) {
    const others = chosenIds.filter((id) => id !== objectId);
    setSelection({ projectId, ids: isWanted ? [...others, objectId] : others });
  }

  return (
    <section className="panel preparation">
      <Heading>{t('offlineField.prepare')}</Heading>
      <label>
        {t('projects')}
        <select value={projectId ?? ''} onChange={({ target }) => selectProject(target.value)}>
          <option value="">{t('topology.choose')}</option>
          {projects.map(({ id, name }) => (
            <option key={id} value={id}>
              {name}
            </option>
          ))}
        </select>
      </label>
      {listed.error && <QueryState query={listed} />}
      <div className="actions">
        <GatedButton
          className={projectId === undefined ? undefined : 'primary'}
          disabledReason={!isOnline && t('offlineNav.connectionRequired')}
          disabled={!canDownload}
          onClick={() => void download()}
        >
          <Download size={20} aria-hidden />
          {t('offlineField.downloadAll')}
        </GatedButton>
      </div>
      {tasks.error && <QueryState query={tasks} />}
      {/* Rendered while the objects are loading, so that nothing below moves when they arrive. */}
      {(tasks.isLoading || (tasks.data && tasks.data.length > 0)) && (
        <CollapsibleSection title={t('offlineField.chooseTasks')}>
          <RunButton
            disabled={!canDownload || chosenIds.length === 0}
            onClick={() => void download(chosenIds)}
          >
            {t('offlineField.downloadSelected')}
          </RunButton>
          <ul className="rows">
            {tasks.data?.map(({ id, kind, label, address: place }) => (
              <li key={id}>
                <label className="check">
                  <input
                    type="checkbox"
                    checked={chosenIds.includes(id)}
                    onChange={({ target }) => choose(id, target.checked)}
                  />
                  <span>
                    {[nameObject({ label, kind }), cleanLabel(place, '')].filter(Boolean).join(' · ')}
                  </span>
                </label>
                <IconButton
                  icon={Download}
                  label={`${t('offlineField.downloadOne')}: ${nameObject({ label, kind })}`}
                  disabled={!canDownload}
                  onPress={() => void downloadOne(id)}
                />
              </li>
            ))}
          </ul>
        </CollapsibleSection>
      )}
    </section>
  );
}

interface Selection {
  readonly projectId?: string;
  readonly ids: readonly string[];
}

/**
 * The server's projects, followed by those that only the device has. A package's name for a project takes
 * precedence.
 */
function mergeProjects(
  listed: readonly ListedProject[],
  packages: readonly StoredPackage[],
): ListedProject[] {
  const stored = packages.filter(({ deleted }) => !deleted).map(({ project }) => project);
  const names = new Map(stored.map(({ id, name }) => [id, name]));
  const onlyStored = stored.filter(({ id }) => !listed.some((project) => project.id === id));
  return [...listed, ...onlyStored].map(({ id, name }) => ({ id, name: names.get(id) ?? name ?? id }));
}

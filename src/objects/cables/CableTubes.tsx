import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type CableConnection, type CableTube, TubeNameInput } from '../../core/contracts/cables.ts';
import type { Version } from '../../core/contracts/fields.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { cablePath } from '../../editing/cables/cablePath.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { ObjectSourceLinks } from '../../editing/sources/ObjectSourceLinks.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { describeTube } from './describeTube.ts';
import { cableTubesQuery, useCableTubes } from './useCableTubes.ts';

interface Props {
  readonly cable: CableConnection;
  readonly canName: boolean;
}

/** The tubes of a cable and their names. */
export function CableTubes({ cable, canName }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const shownRows = useGuardedPart();
  const tubes = useCableTubes(cable, page);
  const { data, isPlaceholderData } = tubes;
  return (
    <section className="panel">
      <h2>
        {t('reziz.tubes')} · {cable.tubeCount ?? 0}
      </h2>
      <PagedList
        query={tubes}
        page={page}
        onPage={(next) => shownRows.askBefore(() => setPage(next))}
        empty={null}
      >
        {(rows) => (
          <DirtyFlagContext value={shownRows.report}>
            <div>
              {rows.map((tube) => (
                <CollapsibleSection key={tube.id} title={describeTube(tube, cable)}>
                  {canName && data && (
                    <TubeNameForm
                      cable={cable}
                      tube={tube}
                      page={page}
                      version={data.version}
                      isCurrent={!isPlaceholderData}
                    />
                  )}
                  <ObjectSourceLinks projectId={cable.projectId} kind="CableTube" id={tube.id} />
                </CollapsibleSection>
              ))}
            </div>
          </DirtyFlagContext>
        )}
      </PagedList>
    </section>
  );
}

interface FormProps {
  readonly cable: CableConnection;
  readonly tube: CableTube;
  /** The page of the list that contains the tube. */
  readonly page: number;
  /** The version of the cable when the tube was read. */
  readonly version: Version;
  /**
   * Whether the tubes are up to date. While they are being refetched, a save would be refused for its old version.
   */
  readonly isCurrent: boolean;
}

function TubeNameForm({ cable, tube, page, version, isCurrent }: FormProps) {
  const { t } = useTexts();
  const write = useFibreWrite();
  const form = useVersionedForm({
    values: { designation: tube.designation ?? '' },
    version,
    contract: TubeNameInput,
    keptAs: `tube-name:${tube.id}`,
    write,
    send(input, then) {
      const path = joinPaths(cablePath(cable), apiPath`/tubes/${tube.id}`);
      const body = { ...input, designation: input.designation || null };
      const outcome = searchChange(cableTubesQuery(cable, page), ({ items }) =>
        items.find(({ id }) => id === tube.id),
      );
      write.mutate(
        serverWrite<TubeNameInput>('PATCH', path, body, outcome, { versionOf: cablePath(cable) }),
        then,
      );
    },
  });
  return (
    <section aria-label={describeTube(tube, cable)}>
      <VersionedForm form={form} canSave={isCurrent}>
        <TextField label={t('reziz.designation')} {...form.text('designation')} maxLength={100} />
      </VersionedForm>
    </section>
  );
}

import type { PackageCableEnd } from '../../core/contracts/offlinePackage.ts';
import { describeCableFromObject } from '../../core/display/cableLabelFromObject.ts';
import { nameCableBesideEnds } from '../../core/display/nameCable.ts';
import { CableMeterField } from '../../editing/cables/CableMeterField.tsx';
import { nameCableEnds } from '../../editing/cables/cableEnds.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { markerRequest } from './markerRequests.ts';
import type { BlockProps } from './ObjectWork.ts';
import { useRemovedCables } from './useRemovedCables.ts';

/** The markers, labels and drums of all cables at the object, or only of the open cable. */
export function CableMeters({ work, writes, isBusy }: Omit<BlockProps, 'onComment'>) {
  const { t } = useTexts();
  const { object, stored, cable, remaining } = work;
  const removed = useRemovedCables(work);
  const cables = [...remaining.cables, ...removed].filter(({ id }) => !cable || id === cable.id);
  return (
    <section className="panel" id="field-cables">
      <h2>{t('ui339.categories.cables')}</h2>
      {cables.length === 0 && <p className="soft">{t('ui339.empty')}</p>}
      {cables.map((each) => {
        const { id, ends, endpoints = [], rezizCount, cableDrumId } = each;
        return (
          <CableMeterField<PackageCableEnd>
            key={id}
            name={nameCableBesideEnds(each, remaining.cables)}
            about={
              work.cables.includes(each)
                ? describeCableFromObject(each, object.id)
                : t('planningFlow.missingCable')
            }
            ends={nameCableEnds(ends, { A: endpoints[0], B: endpoints[1] }, object.id)}
            disabled={isBusy}
            drums={stored.cableDrums}
            rezizCount={rezizCount ?? null}
            currentDrumId={cableDrumId ?? null}
            onSave={(end, marker, physicalLabelInstalled, drumId) =>
              writes.queueFromDialog(
                markerRequest(end, {
                  marker,
                  physicalLabelInstalled,
                  ...(drumId !== undefined && { cableDrumId: drumId }),
                }),
              )
            }
          />
        );
      })}
    </section>
  );
}

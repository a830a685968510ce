import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { SplicePlanUpdateInput } from '../../core/contracts/splicePlans.ts';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { type PlanKindEntry, planQuery } from '../planKinds.ts';
import type { SplicePlan } from './planParts.ts';

interface Props {
  readonly kind: PlanKindEntry<SplicePlan>;
  readonly plan: SplicePlan;
  readonly onSave: () => void;
}

/** Edits a draft's note, and the confirmation that all of its tubes have been reviewed. */
export function DraftForm({ kind, plan, onSave }: Props) {
  const { t } = useTexts();
  const write = useFibreWrite();
  const form = useVersionedForm({
    values: { note: plan.note ?? '', distributionConfirmed: plan.distributionConfirmed },
    version: plan.version,
    contract: SplicePlanUpdateInput,
    keptAs: `splice-plan:${plan.id}`,
    write,
    send(body, then) {
      onSave();
      const { projectId, id } = plan;
      write.mutate(
        serverWrite<SplicePlanUpdateInput>(
          'PATCH',
          kind.planPath(projectId, id),
          { ...body, note: body.note || null },
          searchChange(planQuery(kind, projectId, id)),
        ),
        then,
      );
    },
  });
  return (
    <section className="panel">
      <VersionedForm form={form} canSave={form.isEdited} isSecondary>
        <label>
          {t('description')}
          <TextArea maxLength={4000} {...form.text('note')} />
        </label>
        <label>
          <input {...form.check('distributionConfirmed')} />
          {t('reziz.distributionConfirmed')}
        </label>
      </VersionedForm>
    </section>
  );
}

import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { PreviewModel } from '../../src/core/contracts/importPreview.ts';

export function previewOf({ project, pops }: ImportModel): PreviewModel {
  return {
    project: { name: project.name, locality: project.locality },
    pops,
    kvzs: [],
    muffes: [],
    evsUnits: [],
    cables: [],
    muffePlans: [],
    popPlans: [],
  };
}

// Opens the page of an anchor of whom only the id is known.
import { AnchorEntity } from '../model/anchor_entity';
import { type PageEntry, CustomRoute, pageStack } from '../routers/page_stack';
import { AnchorInfoPage } from '../routers/pages';

export function openAnchor(id: string | null): PageEntry {
  return pageStack.push(CustomRoute(AnchorInfoPage, { anchor: AnchorEntity.create({ id }) }));
}

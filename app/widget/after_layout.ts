/** Runs `measure` once the browser has laid the element out, before it is painted. Asking earlier lays out twice. */
export function afterLayout(element: Element, measure: () => void): () => void {
  const layout = new ResizeObserver(() => {
    layout.disconnect();
    measure();
  });
  layout.observe(element);
  return () => layout.disconnect();
}

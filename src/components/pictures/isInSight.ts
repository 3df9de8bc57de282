/** Whether something can be seen now. What is covered is inert. */
export function isInSight(element: Element | null): boolean {
  if (!element) return true;
  const { top, bottom } = element.getBoundingClientRect();
  return bottom > 0 && top < innerHeight && !element.closest("[inert]");
}

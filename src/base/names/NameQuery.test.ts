import { expect, test } from "vitest";
import { NameQuery } from "./NameQuery.ts";

const finds = (typed: string, name: string) => new NameQuery(typed).likeness(name) > 0;

test.each([
  ["José García", ["jose", "garcia jo", "JOSÉ", "jose\u0301"]],
  ["Jose Garcia", ["José", "garcía"]],
  ["Ana Lima", ["Lima Ana", "lim an", "analima", "Ana  L", " ana ", "@ana"]],
  ["Straße & Müller", ["strasse", "STRASSE", "muller", "mueller", "Müller"]],
  ["Joerg Strasse", ["Jörg", "straße"]],
  ["Bjørn Łukasz Đorđe", ["bjorn", "bjoern", "lukasz", "dorde"]],
  ["Æsa Œuvre Þór", ["aesa", "oeuvre", "thor"]],
  ["İstanbul Işık", ["istanbul", "ISTANBUL", "isik", "ışık", "IŞIK", "İSTANBUL"]],
  ["Nguyễn Thị Đông", ["nguyen", "thi dong", "Nguyễn"]],
  ["Γιώργος Παπαδόπουλος", ["γιωργοσ", "ΓΙΏΡΓΟΣ", "παπαδοπουλος", "giorgos"]],
  ["Пётр Николай", ["Петр", "пётр", "николаи", "НИКОЛАЙ", "petr", "nikolay", "nikolai"]],
  ["Sergei Saša", ["Сергей", "Саша"]],
  ["Саша Цветаева Щукин", ["sasha", "tsvetaeva", "saša cvet", "shchukin"]],
  ["Παύλος Παπαδόπουλος", ["pavlos papadopoulos"]],
  ["Хрущёв Артём Елена", ["khrushchyov", "artyom", "yelena", "Elena"]],
  ["Виктор Қайрат Ђорђе Мейер", ["victor", "viktor", "qairat", "djordje", "đorđe", "meyer"]],
  ["Đoković Ødegård", ["djokovic", "dokovic", "ødegaard"]],
  ["Μπότσαρης Ντούρος", ["botsaris", "mpotsaris", "douros"]],
  ["Գևորգ Սարգսյան", ["ԳԵՎՈՐԳ", "գեւորգ", "gevorg sargsyan"]],
  ["გიორგი ჭავჭავაძე", ["giorgi chavchavadze"]],
  ["हिन्दी अंजलि", ["हिंदी", "हिन", "अञ्जलि"]],
  ["Київ Ґанок", ["киів", "ганок"]],
  ["مُحَمَّد أحمد", ["محمد", "احمد", "محـمد"]],
  ["فاطمة على", ["فاطمه", "علي", "علی"]],
  ["کریم", ["كريم"]],
  ["יוֹסֵף כהן", ["יוספ", "יוסף", "כהנ"]],
  ["サクラ ガーデン", ["さくら", "ｻｸﾗ", "ガーデン", "ｶﾞ", "か゛", "かーてん"]],
  ["김민수", ["김", "민수", "ㄱㅁㅅ", "ㅁㅅ", "기", "김미", "김민ㅅ", "김민수".normalize("NFD")]],
  ["나무", ["남"]],
  ["王小明", ["小明", "王", "明", "王 小明"]],
  ["王 小明", ["王小明"]],
  ["劉德華", ["刘德华"]],
  ["髙橋", ["高橋", "高桥"]],
  ["佐々木", ["佐佐木"]],
  ["周末茶会", ["週末", "茶會"]],
  ["عبدالله", ["عبد الله", "عبد‌الله"]],
  ["അർജുൻ", ["അര്‍ജുന്‍"]],
  ["Gal·la Ĳsbrand", ["galla", "gal-la", "ijsbrand"]],
  ["Гончаренко Мар'яна", ["марʼяна", "маряна", "мар’яна"]],
  ["ვახტანგ", ["ᲕᲐᲮᲢᲐᲜᲒ"]],
  ["Ștefan Şahin", ["stefan", "ştefan", "şahin", "sahin"]],
  ["สมชาย ใจดี", ["ชาย", "ใจดี", "ใจ ดี"]],
  ["น้ำฝน", ["นำ", "น้ํา"]],
  ["फ़रहान क़ाज़ी", ["फरहान", "क़ाज़ी", "काजी"]],
  ["Room ٤٢", ["42", "４２"]],
  ["Team 42", ["٤٢", "४२"]],
  ["O'Brien", ["obrien", "o’brien", "o brien", "brien"]],
  ["Jean-Luc", ["jeanluc", "jean luc", "luc", "jean‐luc"]],
  ["★ Ana ★", ["ana", "★", "ana ★"]],
  ["Lea 🌸", ["🌸", "lea"]],
  ["𝓐𝓷𝓪 Ⓑⓞⓑ ᴇᴍᴍᴀ ＬＥＯ", ["ana", "bob", "emma", "leo"]],
  ["J.R.R. Tolkien", ["jrr", "J.R.R.", "j r r"]],
  ["Rosenberg", ["berg"]],
  ["A\u200bn\u00adna", ["anna"]],
])("%s is found by all who write it differently", (name, typed) => {
  expect(typed.filter((text) => !finds(text, name))).toEqual([]);
});

test.each([
  ["Ana Lima", ["alim", "ana x", "anna"]],
  ["राम", ["रीम"]],
  ["Jo", ["Joe"]],
  ["Amir", ["Amy"]],
  ["Ben", ["🌸", "бет", "ь"]],
])("%s isn't taken for somebody else", (name, typed) => {
  expect(typed.filter((text) => finds(text, name))).toEqual([]);
});

test("who begins like that comes first, the others stay in their order", () => {
  const names = ["Diana", "Lima Ana", "Ben", "Ana", "Mariana", "Bo Ana"];
  const query = new NameQuery("ana");
  expect(query.find(names, (name) => query.likeness(name))).toEqual([
    "Ana",
    "Lima Ana",
    "Bo Ana",
    "Diana",
    "Mariana",
  ]);
  expect(new NameQuery(" ").find(names, () => 0)).toBe(names);
});

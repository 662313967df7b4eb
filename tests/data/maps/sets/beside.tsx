<?xml version="1.0" encoding="UTF-8"?>
<tileset version="1.10" name="beside" tilewidth="32" tileheight="32" tilecount="2" columns="2">
 <image source="beside.png" width="64" height="32"/>
</tileset>
